import { expect, test } from './fixtures';

test('each press asks once for the microphone, until only the settings can give it back', async ({ startPhone }) => {
  const phone = startPhone({ permissions: { microphone: 'undecided' }, answers: { microphone: false } });
  const refusals = () => phone.device.logs.filter((line) => line.includes('permission not granted')).length;
  const seen = () => [phone.calls('Dialog.microphone').length, phone.calls('DialogManagerAndroid.showAlert').length];
  for (const [index, [questions, alerts]] of [
    [1, 0],
    [2, 1],
    [2, 2],
  ].entries()) {
    await phone.press('Voice');
    await phone.until('the refusal', () => refusals() > index);
    expect(seen()).toEqual([questions, alerts]);
  }

  const [alert, , answer] = phone.calls('DialogManagerAndroid.showAlert')[0] ?? [];
  expect(alert).toMatchObject({ buttonPositive: 'Open Settings' });
  phone.device.run(() => answer('buttonClicked', -1));
  await phone.until('the settings', () => phone.calls('IntentAndroid.openSettings').length > 0);
});

test('back in the dialog for the microphone is an answer, and the next press asks again', async ({ startPhone }) => {
  const phone = startPhone({ permissions: { microphone: 'undecided' }, answers: { microphone: 'back' } });
  for (const questions of [1, 2]) {
    await phone.press('Voice');
    await phone.until('the explanation', () => phone.calls('DialogManagerAndroid.showAlert').length === questions);
    expect(phone.calls('Dialog.microphone')).toHaveLength(questions);
  }
});
