import { test } from './fixtures';

test('a person sees a chart on the full screen, and a portfolio', async ({ startPhone }) => {
  const phone = startPhone();
  async function ask(question: string) {
    await phone.type('chat-input', question);
    await phone.press('Send');
  }

  await ask('chart');
  await phone.see('$400B');
  await phone.press('Margins');
  await phone.press('Expand chart');
  await phone.see('Close');
  await phone.back();
  await phone.see('40%');

  await ask('portfolio');
  await phone.see('Apple');
});
