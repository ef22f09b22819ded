import { expect, test } from './fixtures';

const accounts = [
  { account_id: 'robinhood:1' },
  { account_id: 'ibkr:1', nickname: 'Retirement' },
  { account_id: 'moomoo:1', status: 'needs_reauth' },
];

test('the sheet, the brief and the account screens open, and back closes one at a time', async ({
  startPhone,
  service,
}) => {
  await service.reset({ brokers: { accounts } });
  const phone = startPhone();
  await phone.see('Analyze my holdings');
  await phone.press('Connect your brokerage');
  await phone.see('Default for new chats');
  await phone.press('Show amounts');
  await phone.see('$12,345.60');
  await phone.press('Retirement');
  await phone.see('New chats will use IBKR');
  await phone.seeNo('Default for new chats');

  await phone.press('Robinhood');
  await phone.see('Reconnect needed');
  await phone.back();
  await phone.seeNo('Account for your brief');

  await phone.press('Menu');
  await phone.press('Setting');
  await phone.press('My accounts');
  await phone.press('Robinhood');
  await phone.press('Disconnect');
  await phone.see('Disconnect Robinhood?');
  await phone.press('Disconnect');
  await phone.see('All accounts · 3');
});

test("an invitation opens the broker's page, and the return to the app brings the reading", async ({
  startPhone,
  service,
}) => {
  await service.next({ match: 'POST /bot/api/chats*', pieces: ['[Connect](quintara://bind-broker?broker=webull)'] });
  const phone = startPhone();
  await phone.type('chat-input', 'What do I own?');
  await phone.press('Send');
  await phone.see('Like');
  await phone.press('Connect Webull');
  const [address] = await phone.until('the browser', () => phone.calls('ExpoWebBrowser.openBrowserAsync')[0]);
  phone.device.tell('appStateDidChange', { app_state: 'background' });
  await fetch(`${service.url}/_local/broker-auth${new URL(String(address)).search}&status=success`, { method: 'POST' });
  phone.device.tell('appStateDidChange', { app_state: 'active' });

  await phone.see('Done reading your Webull account');
  await phone.see('✓ Webull connected');
  expect(await service.received('POST /velta/accounts/auth/*')).toEqual([]);
});

test('a choice of account whose reply is lost holds the order back, and says why', async ({ startPhone, service }) => {
  const chatId = '65f0c1a2b3c4d5e6f7a8b001';
  const order = { side: 0, orderType: 1, currency: 'USD', symbol: 'AAPL', price: 180, quantity: 10 };
  const questions = () => service.received('POST /bot/api/chats*');
  const messages = ['Buy ten Apple', `$card$placeOrder[${JSON.stringify([order])}]$/card$`];
  await service.reset({
    brokers: { accounts: [{ account_id: 'ibkr:1' }] },
    chats: [{ chatId, title: 'An order', messages }],
  });
  const phone = startPhone();
  await phone.see('Connect your brokerage');
  phone.openAddress(`/chat/${chatId}`);
  await phone.press('IBKR');
  await phone.press(/^Paper accounts/);
  await service.next({ match: `PUT /velta/chats/${chatId}/account`, takesEffect: true, drop: true });
  await service.next({ match: `GET /velta/chats/${chatId}/account`, delayMs: 4000 });
  await phone.press('Velta paper account');
  await phone.see('IBKR');
  await phone.press('Confirm Orders');
  await phone.see('Not sent: this chat now uses Paper account. Check the account and send again');
  expect(await questions()).toEqual([]);
  await phone.press('Confirm Orders');
  await expect.poll(questions).toMatchObject([{ body: { message: 'Confirm order' } }]);
});
