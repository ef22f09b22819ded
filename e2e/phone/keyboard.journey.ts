import { SCREEN } from './device/screen';
import { expect, test } from './fixtures';

test('the text about a wrong code shows above the keyboard', async ({ startPhone }) => {
  const phone = startPhone({ signedIn: false });
  const { keyboard, views } = phone.device;
  await phone.press('Get Started');
  await phone.type('Your email', 'user@example.com');
  await phone.press('Continue');
  const code = /enter verification code/i;
  await phone.see(code);
  await phone.until('the keyboard', () => keyboard.height > 0);
  await phone.type(code, '000000');
  const { y, height } = views.frame(await phone.see(/Verification failed/));
  expect(keyboard.height).toBeGreaterThan(0);
  expect(y + height).toBeLessThan(SCREEN.height - keyboard.height);
});
