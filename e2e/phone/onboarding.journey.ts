import { test } from './fixtures';

test('a new user sees every scene of the questionnaire, and back stays inside it', async ({ startPhone }) => {
  const phone = startPhone({ signedIn: false });
  await phone.press('Get Started');
  await phone.type('Your email', 'new@example.com');
  await phone.press('Continue');
  await phone.type('Enter verification code', '123456');
  await phone.see('How much experience do you have in trading?');
  await phone.back();

  for (const name of [/^Beginner\. /, /^Intermediate\. /, /^Pro\. /, 'Continue']) await phone.press(name);
  for (const name of [/^US Stocks\. /, /^Options\. /, /^US Stocks\. /, 'Continue']) await phone.press(name);
  for (const name of [/^Long-term\. /, /^Day Trading.*\. /, /^Swing Trading\. /, 'Continue']) await phone.press(name);
  for (const name of [/^YouTube\./, 'Continue']) await phone.press(name);
  await phone.type('Enter your nickname', 'Maverick');
  await phone.press('This one.');
  await phone.see('Maverick, Glad to meet you');
  await phone.see('Menu');
});
