import { test } from './fixtures';

test('on home, the brief turns a page and an option of a skill starts a chat', async ({ startPhone }) => {
  const phone = startPhone();
  await phone.see('1 / 3');
  await phone.press('Next brief');
  await phone.see('2 / 3');

  await phone.press('Stock picker');
  await phone.press('Dividends that keep growing');
  await phone.see('Like');
});
