import { expect, test } from './fixtures';
import type { Phone } from './Phone';

type Name = string | RegExp;

/** Opens something, does what is to be done inside, and sees that back closes it and leaves what opened it. */
async function visit(phone: Phone, control: Name, sign: Name, inside?: () => Promise<void>) {
  await phone.press(control);
  await phone.see(sign);
  await inside?.();
  await phone.back();
  await phone.seeNo(sign);
  await phone.see(control);
}

async function visitWebPage(phone: Phone, control: Name) {
  const isOpen = () => phone.shown('RNCWebView').some(({ props }) => props.newSource?.uri);
  await phone.press(control);
  await phone.until('a web page', isOpen);
  await phone.back();
  await phone.until('the page to go', () => !isOpen());
  await phone.see(control);
}

/** In a chat of its own, so that the card is within reach. */
async function ask(phone: Phone, question: string, sign: Name) {
  await phone.press('New chat');
  await phone.see(/, Ann\b/);
  await phone.type('chat-input', question);
  await phone.press('Send');
  await phone.see(sign);
  await phone.see('Like');
}

const expectStillInApp = (phone: Phone) =>
  expect(phone.calls('DeviceEventManager.invokeDefaultBackPressHandler')).toEqual([]);

test.beforeEach(() => test.setTimeout(120_000));

test('every kind of card shows, and back closes what one opens', async ({ startPhone }) => {
  const phone = startPhone();
  await ask(phone, 'quote', '+1.23%');
  await ask(phone, 'order', /^Confirm Order/);
  await ask(phone, 'placed', 'Filled');
  await ask(phone, 'trader', 'Follow');
  await ask(phone, 'portfolio', '+12.34%');
  await ask(phone, 'broker', 'Connect Webull');
  await ask(phone, 'chart', 'Expand chart');
  await visit(phone, 'Expand chart', 'Close');
  await ask(phone, 'link', 'Enable');
  await visitWebPage(phone, 'Enable');
  await visit(phone, 'Connect brokerage', 'Connect more brokers');
  await phone.back();
  await phone.see('Hot Trades');
  expectStillInApp(phone);
});

test('the search and every screen and sheet of the settings open, and back closes each', async ({
  startPhone,
  service,
}) => {
  await service.reset({ brokers: { accounts: [{ account_id: 'robinhood:1' }] } });
  const phone = startPhone();
  await phone.press('Menu');
  await phone.press('Search chat history');
  await phone.seeNo('Gold this week');
  await phone.back();
  await phone.press('Setting');

  await visit(phone, 'Language', '繁体中文');
  await visit(phone, 'Log Out', 'Are you sure you want to log out?');
  await visit(phone, 'About RurivUD', 'Check for updates');
  await visit(phone, 'OTA debug', 'This build');
  await visitWebPage(phone, 'Privacy Policy');
  await visit(phone, 'My accounts', /^All accounts/, () =>
    visit(phone, 'Robinhood', 'Disconnect', () => visit(phone, 'Disconnect', 'Disconnect Robinhood?')),
  );
  await visit(phone, 'user@example.com', 'Change Avatar', async () => {
    await visit(phone, 'Change Avatar', 'crop-frame');
    await visit(phone, 'Delete account', 'Confirm Account Deletion');
  });
  await phone.back();
  await phone.see('Hot Trades');
  expectStillInApp(phone);
});
