import type { Service } from '../fixtures';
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
  const registration = { match: 'POST /push/api/users/tokens', takesEffect: true, delayMs: 60_000 };
  await service.next({ match: END_SESSION, delayMs: 60_000 }, registration);
  const notice = { request: { identifier: 'order-1', content: { title: 'Your order is filled' } } };
  const phone = startPhone({ tray: new Map([['order-1', notice]]) });
  await expect.poll(() => service.received(registration.match)).toHaveLength(1);
  await logOut(phone);
  await expect.poll(() => service.received(END_SESSION)).toHaveLength(1);

  const restarted = startPhone({ signedIn: false, ...phone.endApp() });
  await restarted.see('Get Started');
  await expect.poll(() => service.received(END_SESSION)).toHaveLength(2);
  await expect.poll(() => service.received('POST /push/api/tokens')).toHaveLength(1);
  await expect.poll(() => restarted.device.settings.tray.size).toBe(0);
});

/** Opens a broker's page. The result tells what the service answers to whoever presses "Allow" there. */
async function openBrokerPage(phone: Phone, service: Service) {
  await service.next({ match: 'POST /bot/api/chats*', pieces: ['[Connect](quintara://bind-broker?broker=webull)'] });
  await phone.type('chat-input', 'What do I own?');
  await phone.press('Send');
  await phone.press('Connect Webull');
  const [address] = await phone.until('the browser', () => phone.calls('ExpoWebBrowser.openBrowserAsync')[0]);
  const page = `${service.url}/_local/broker-auth${new URL(String(address)).search}&status=success`;
  return async () => (await fetch(page, { method: 'POST' })).status;
}

test("a broker's page that is still open is given up before the session ends", async ({ startPhone, service }) => {
  const phone = startPhone();
  const allow = await openBrokerPage(phone, service);
  phone.openAddress('/me');
  await phone.press('Log Out');
  await phone.see('Cancel');
  await phone.press('Log Out');
  await phone.see('Get Started');
  expect(await allow()).toBe(409);
});

test("a broker's page from before the app's end is given up once a sign-out reaches the service", async ({
  startPhone,
  service,
}) => {
  const first = startPhone();
  const allow = await openBrokerPage(first, service);
  const phone = startPhone(first.endApp());
  await phone.see('Menu');
  phone.device.radio.switchOff();
  await logOut(phone);
  await phone.see('Get Started');
  phone.device.radio.switchOn();
  await expect.poll(() => service.received(END_SESSION)).toHaveLength(1);
  expect(await allow()).toBe(409);
});
