import { expect, test } from './fixtures';

test('the Pro card turns over, turns back at the back button, and takes a sign-up', async ({ startPhone, service }) => {
  const phone = startPhone();
  // Until the waitlist's status is there, a press only asks for patience.
  await expect.poll(() => service.received('GET /configuration/api/question/answers')).not.toEqual([]);
  await phone.see('1 / 3');
  await phone.see('Prefilled from your account and can be changed.');
  // The pixels rest until the card is scrolled into view.
  await phone.seeNo('velta-pro-pixels');
  await phone.scroll('home-feed', 1000);
  await phone.see('velta-pro-pixels');
  // Both faces are always mounted: the front's button is told by its second line, and the front by its pixels.
  await phone.press('Claim 14 days free');
  await phone.see('US +1');
  await phone.seeNo('velta-pro-pixels');
  await phone.back();
  await phone.see('velta-pro-pixels');

  await phone.press('Claim 14 days free');
  await phone.seeNo('velta-pro-pixels');
  await phone.type('Phone number', '2015550123');
  await phone.press('No');
  await phone.press(/^I agree that Quintara/);
  await phone.press('JOIN WAITLIST');
  await phone.see('You are in!');
  await phone.see('Your spot is registered.');
});
