import { test } from './fixtures';

test('after a change of text size the app begins anew, opens links, and still signs out when the session ends', async ({
  startPhone,
  service,
}) => {
  const phone = startPhone();
  await phone.press('Menu');
  await phone.press('Gold this week');
  await phone.see('Why is gold rising?');

  phone.device.activity.renew();
  phone.openLink('velta://open');
  await phone.seeNo('Why is gold rising?');
  await phone.type('chat-input', 'How is the market?');
  await service.next({ match: 'POST /bot/api/chats*', status: 401 });
  await phone.press('Send');
  await phone.see('Get Started');
});
