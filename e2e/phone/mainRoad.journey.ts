import { setTimeout as sleep } from 'node:timers/promises';

import { expect, test } from './fixtures';

test('a person signs in, asks, dictates and opens an old chat', async ({ startPhone }) => {
  const phone = startPhone({ signedIn: false });
  await phone.press('Get Started');
  expect(phone.calls('ExpoSplashScreen.hide')).toHaveLength(1);
  await phone.type('Your email', 'user@example.com');
  await phone.press('Continue');
  await phone.type('Enter verification code', '123456');
  await phone.see('Menu');

  await phone.type('chat-input', 'How is the market?');
  await phone.press('Send');
  await phone.see('Like');

  await phone.press('Voice');
  await sleep(1500); // The person speaks.
  await phone.press('Confirm voice');
  await phone.see('Send');

  await phone.press('Menu');
  await phone.press('Gold this week');
  await phone.see('Why is gold rising?');
});
