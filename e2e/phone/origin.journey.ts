import { expect, test } from './fixtures';

test('a start by an invitation link is reported, without any outside kit', async ({ startPhone, service }) => {
  const phone = startPhone({ signedIn: false, link: 'velta://deeplink?c=K7Q2' });
  await phone.press('Get Started');
  await phone.type('Your email', 'newcomer@example.com');
  await phone.press('Continue');
  await phone.type('Enter verification code', '123456');
  await phone.seeNo('Enter verification code');
  expect(await service.received('POST /account/api/users/accounts')).toMatchObject([
    { body: { activity: { invitationCode: 'K7Q2' } } },
  ]);
  expect(await service.reported('app_install')).toMatchObject([{ launch_channel: 'deeplink' }]);
});
