import { test } from './fixtures';

test('a person sees quotes and star traders, and confirms orders', async ({ startPhone }) => {
  const phone = startPhone();
  async function ask(question: string) {
    await phone.type('chat-input', question);
    await phone.press('Send');
  }

  await ask('quotes');
  await phone.see('+1.23%');
  await ask('trader');
  await phone.press('Follow');
  await phone.see('Following');
  await ask('orders');
  await phone.press('Apple');
  await phone.press('Confirm Orders (2)');
  await phone.see('Filled');
});
