import { test } from './fixtures';

test('the Pro card turns over, turns back at the back button, and takes a sign-up', async ({ startPhone }) => {
  const phone = startPhone();
  await phone.see('Investment team in one agent.');
  await phone.press('JOIN WAITLIST');
  await phone.see('US +1');
  await phone.back();
  await phone.seeNo('Join Velta Pro');

  await phone.press('JOIN WAITLIST');
  await phone.see('Join Velta Pro');
  await phone.type('Phone number', '2015550123');
  await phone.press('No');
  await phone.press(/^I agree that Quintara/);
  await phone.press('JOIN WAITLIST');
  await phone.see('You are in!');
  await phone.see('Your spot is registered.');
});
