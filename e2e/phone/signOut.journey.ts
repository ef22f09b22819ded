import { expect, test } from './fixtures';
import type { Phone } from './Phone';

const END_SESSION = 'DELETE /account/api/token';

async function logOut(phone: Phone) {
  await phone.press('Menu');
  await phone.press('Setting');
  await phone.press('Log Out');
  await phone.see('Cancel');
  await phone.press('Log Out');
}

test('a sign-out without a network reaches the service when the network is back', async ({ startPhone, service }) => {
  const phone = startPhone();
  await expect.poll(() => service.received('POST /push/api/users/tokens')).toHaveLength(1);
  await phone.see('Menu');
  phone.device.radio.switchOff();
  await logOut(phone);
  await phone.see('Get Started');
  expect(await service.received(END_SESSION)).toEqual([]);

  phone.device.radio.switchOn();
  await expect
    .poll(async () => (await service.received(END_SESSION)).map(({ headers }) => headers.authorization))
    .toEqual([expect.stringMatching(/^Bearer token-42/)]);
  await expect.poll(() => service.received('POST /push/api/tokens')).toHaveLength(1);
});

test('a sign-out that the end of the app cuts off is finished at the next start', async ({ startPhone, service }) => {
  await service.next({ match: END_SESSION, delayMs: 60_000 });
  const phone = startPhone();
  await logOut(phone);
  await expect.poll(() => service.received(END_SESSION)).toHaveLength(1);
  phone.device.switchOff();

  const { secure, stored } = phone.device.settings;
  const restarted = startPhone({ signedIn: false, secure, stored });
  await restarted.see('Get Started');
  await expect.poll(() => service.received(END_SESSION)).toHaveLength(2);
});

test("a broker's page that is still open is given up before the session ends", async ({ startPhone, service }) => {
  await service.next({ match: 'POST /bot/api/chats*', pieces: ['[Connect](quintara://bind-broker?broker=webull)'] });
  const phone = startPhone();
  await phone.type('chat-input', 'What do I own?');
  await phone.press('Send');
  await phone.press('Connect Webull');
  const [address] = await phone.until('the browser', () => phone.calls('ExpoWebBrowser.openBrowserAsync')[0]);
  phone.openAddress('/me');
  await phone.press('Log Out');
  await phone.see('Cancel');
  await phone.press('Log Out');
  await phone.see('Get Started');

  const page = `${service.url}/_local/broker-auth${new URL(String(address)).search}&status=success`;
  expect((await fetch(page, { method: 'POST' })).status).toBe(409);
});
