import { expect, test } from './fixtures';

test('a person changes name and picture, and back closes one thing at a time', async ({ startPhone, service }) => {
  const phone = startPhone();
  await phone.press('Menu');
  await phone.press('Setting');
  await phone.press('Language');
  await phone.see('繁体中文');
  await phone.back();
  await phone.seeNo('繁体中文');

  await phone.press('user@example.com');
  await phone.press('Edit');
  await phone.type('Nickname', 'Neo Trader');
  await phone.press('Save');
  await phone.press('Confirm');
  await phone.see('Edit');

  await phone.press('Change Avatar');
  await phone.see('crop-frame');
  await phone.press('完成');
  await phone.see('Avatar uploaded successfully');
  expect(await service.received('PUT /avatar/*')).toMatchObject([{ headers: { 'content-type': 'image/jpeg' } }]);

  await phone.press('Delete account');
  await phone.press('Send Code');
  await phone.see('59s');
  await phone.back();
  await phone.press('返回');
  await phone.press('About RurivUD');
  await phone.press('Check for updates');
  await phone.see("You're on the latest version");
  await phone.back();
  await phone.press('OTA debug');
  await phone.see('This build');
});
