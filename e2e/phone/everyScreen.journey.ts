import type { Service } from '../fixtures';
import { expect, test } from './fixtures';
import type { Name, Phone } from './Phone';
import { backTo, postFromPage, timesLeftApp, visit, visitWebPage } from './visits';

const HOME = 'Hot Trades';
const AGREED = 'velta.privacy.policy.agree';
const CODE_FIELD = 'Enter verification code';
const NEEDS_CAPTCHA = {
  match: 'GET /verification/api/captcha/app/security/anonymous/doRisk',
  body: { code: 200, data: true },
};

const card = (type: string, params: string) => `$card$${type}[${params}]$/card$`;

const answerWith = (service: Service, ...pieces: string[]) => service.next({ match: 'POST /bot/api/chats*', pieces });

/** In a chat of its own, so that the card is within reach. */
async function ask(phone: Phone, question: string, ...signs: Name[]) {
  await phone.press('New chat');
  await phone.see(/, Ann\b/);
  await phone.type('chat-input', question);
  await phone.press('Send');
  for (const sign of [...signs, 'Like']) await phone.see(sign);
}

test.beforeEach(() => test.setTimeout(120_000));

test.describe('everything opens, and back closes it and nothing else', () => {
  test('the sign-in', async ({ startPhone, service }) => {
    const phone = startPhone({ signedIn: false });
    await visit(phone, 'Get Started', 'Your email', async () => {
      await phone.type('Your email', 'ann@example.com');
      await service.next(NEEDS_CAPTCHA);
      await visit(phone, 'Continue', 'captcha-page');
      await visit(phone, 'Continue', CODE_FIELD);

      await service.reset({ user: { email: 'ann@example.com' } });
      await visit(phone, 'Google', 'Create account');
      await service.reset({ user: { google: false } });
      await visit(phone, 'Google', 'Security confirmation');
      await phone.press('Google');
      await phone.press('Confirm');
      await phone.see('We sent a 6-digit code to user@example.com');
      await backTo(phone, 'Your email', CODE_FIELD);

      await phone.press('Phone');
      await visit(phone, '+1', 'Search');
      await phone.press('Email');
    });
    await phone.back();
    await expect.poll(() => timesLeftApp(phone)).toBe(1);
  });

  test('the questionnaire, which back never leaves, and the first prompts', async ({ startPhone }) => {
    let allow = () => {};
    const phone = startPhone({
      signedIn: false,
      permissions: { notifications: 'undecided' },
      answers: { notifications: new Promise<boolean>((answer) => (allow = () => answer(true))) },
    });
    await phone.press('Get Started');
    await phone.type('Your email', 'new@example.com');
    await phone.press('Continue');
    await phone.type(CODE_FIELD, '123456');

    const options = [/^Pro\. /, /^US Stocks\. /, /^Swing Trading\. /, /^YouTube\./] as const;
    await phone.press(options[0]);
    await phone.back();
    for (const [at, option] of options.slice(1).entries()) {
      await phone.press('Continue');
      await phone.see(option);
      await backTo(phone, options[at]!, option);
      await phone.press('Continue');
      await phone.press(option);
    }
    await phone.press('Continue');
    await phone.until(
      'the question',
      () => phone.calls('ExpoNotificationPermissionsModule.requestPermissionsAsync')[0],
    );
    await phone.see('5 / 6');
    allow();
    await phone.see('Enter your nickname');
    await backTo(phone, options[3], 'Enter your nickname');
    await phone.press('Continue');
    await phone.press('Skip');
    await phone.see(/Glad to meet you/);
    await phone.back();

    await phone.see('Later');
    await backTo(phone, HOME, 'Later');
  });

  test('home, its sheets and the waitlist', async ({ startPhone, service }) => {
    await service.reset({ brokers: { accounts: [{ account_id: 'robinhood:1' }, { account_id: 'ibkr:1' }] } });
    // A single card stands still for the finger.
    const skill = { cardId: 'dca', title: 'Regular investing', options: [{ optionId: 'plan', title: 'Build a plan' }] };
    await service.next({ match: 'GET /bot/api/skill-cards', body: { code: 200, data: [skill] }, times: 0 });
    const phone = startPhone();
    await phone.see('Analyze my holdings');
    await visit(phone, 'Regular investing', 'Build a plan');
    await visit(phone, 'Robinhood', 'Account for your brief');
    await phone.press('Connect your brokerage');
    await phone.see('Default for new chats');
    await backTo(phone, HOME, 'Default for new chats');

    await phone.see('Prefilled from your account and can be changed.');
    // Both faces are always mounted: the front is told by its pixels, which rest until they are in view.
    await phone.scroll('home-feed', 1000);
    await phone.see('velta-pro-pixels');
    await phone.press('Claim 14 days free');
    await phone.seeNo('velta-pro-pixels');
    await visit(phone, 'Phone region', 'Search');
    expect(phone.shown().map(({ props }) => props.testID)).not.toContain('velta-pro-pixels');
    await phone.back();
    await phone.see('velta-pro-pixels');

    phone.openAddress('/favorites');
    await phone.see('No saved items yet');
    await backTo(phone, HOME, 'No saved items yet');
    await phone.back();
    await expect.poll(() => timesLeftApp(phone)).toBe(1);
  });

  test('the history, its search, menu and dialogs', async ({ startPhone }) => {
    const phone = startPhone();
    const chat = 'Gold this week';
    await visit(phone, 'Menu', chat, async () => {
      await phone.longPress(chat);
      await phone.see('Rename');
      await backTo(phone, chat, 'Rename');
      for (const [action, sign] of [
        ['Rename', 'Chat title'],
        ['Delete', 'Delete this chat?'],
      ] as const) {
        await phone.longPress(chat);
        await phone.press(action);
        await phone.see(sign);
        await backTo(phone, chat, sign);
      }
      await phone.press('Search chat history');
      await phone.seeNo(chat);
      await phone.back();
      await phone.see(chat);
    });
  });

  test('the consent, the attachments and their previews', async ({ startPhone, service }) => {
    await service.reset({ settings: { [AGREED]: null } });
    const phone = startPhone({ picksText: true });
    await phone.type('chat-input', 'Hello');
    await visit(phone, 'Send', 'Agree and Continue');
    await phone.press('New chat');
    await phone.see('Agree and Continue');
    await backTo(phone, HOME, 'Agree and Continue');

    // The closed panel stays mounted, without a height.
    const isPanelOpen = async () => (await phone.see('Camera')).line.every(({ props }) => props.maxHeight !== 0);
    await phone.press('添加附件');
    await visit(phone, 'Menu', 'Gold this week');
    expect(await isPanelOpen()).toBe(true);
    await phone.back();
    await expect.poll(isPanelOpen).toBe(false);
    expect(timesLeftApp(phone)).toBe(0);
    for (const [before, option] of ['Photos', 'File'].entries()) {
      await phone.press('添加附件');
      await phone.press(option);
      await expect.poll(() => service.received('POST /bot/api/attachments')).toHaveLength(before + 1);
    }
    await phone.seeNo(/^\d+%$/);
    await visit(phone, '查看图片', '图片预览');
    await visit(phone, '预览 notes.txt', 'Revenue rose.');
  });

  test('the cards of markets and orders', async ({ startPhone, service }) => {
    const phone = startPhone();
    await ask(phone, 'quote', '+1.23%');
    await ask(phone, 'order', /^Confirm Order/);
    await ask(phone, 'placed', 'Filled');
    await ask(phone, 'trader', 'Follow');
    // With more positions the choice of the time span can lie under the header.
    const portfolio = { title: 'Apple alone', portfolioDetails: [{ symbol: 'AAPL', percentage: 1 }] };
    await answerWith(service, card('aiPortfolio', JSON.stringify(portfolio)));
    await ask(phone, 'A portfolio, please', '+12.34%');
    await visit(phone, '▼', '5Y');
    await ask(phone, 'chart', 'Expand chart');
    await visit(phone, 'Expand chart', 'Close');

    const reading = JSON.stringify({ discovery_id: 'd1', card: { card_id: 'c1', title: 'One stock dominates' } });
    const plainCards = [
      [card('discovery', reading), 'One stock dominates'],
      [card('wl', '1,2'), '股单卡片: 1, 2'],
      [card('userPosition', 'AAPL'), '持仓卡片: AAPL'],
      [card('weather', 'fine'), "This card isn't supported yet"],
      [card('placeOrder', '{'), 'Failed to load card'],
    ] as const;
    await answerWith(service, ...plainCards.map(([marker]) => marker));
    await ask(phone, 'The rest', ...plainCards.map(([, sign]) => sign));
    await backTo(phone, HOME, 'Like');
  });

  test('the cards, pages and dialogs of the brokers', async ({ startPhone, service }) => {
    const phone = startPhone();
    await ask(phone, 'broker', 'Connect Webull');
    await visit(phone, 'Connect brokerage', 'Connect more brokers');
    await phone.press('Connect brokerage');
    await phone.press('Connect', { within: 'Quintara' });
    await phone.see('Link now');
    await backTo(phone, 'Connect Webull', 'Link now');

    await ask(phone, 'link', 'Enable');
    await visitWebPage(phone, 'Enable', /\/oauth\/velta/);
    await ask(phone, 'deposit', 'Deposit');
    const openTerms = () =>
      postFromPage(phone, { type: 'velta-quintara-open-url', url: 'https://site.localhost/policy/terms' });
    await visitWebPage(phone, 'Deposit', /deposit/, () => visitWebPage(phone, openTerms, /\/policy\/terms/));
    await answerWith(service, '[Open an account](quintara://account-opening)');
    await ask(phone, 'An account, please', 'Open');
    await visitWebPage(phone, 'Open', /account-opening/);
    await backTo(phone, HOME, 'Like');
  });

  test('the dialogs of a linked account', async ({ startPhone, service }) => {
    await service.reset({ quintara: { linked: true } });
    const phone = startPhone();
    await ask(phone, 'link', 'QV ID: 880001');
    await visit(phone, 'Switch to paper', 'Switch account');
    await phone.press('Menu');
    await phone.press('Setting');
    await phone.press('My accounts');
    await phone.press('Quintara');
    await visit(phone, 'Disconnect', 'Disconnect Quintara');
  });

  test('a late callback leaves no screen behind', async ({ startPhone }) => {
    const phone = startPhone();
    const rootScreens = () => phone.shown('RNSScreenStack')[0]?.children.length;
    await phone.see(HOME);
    phone.openAddress('/oauth/google/callback');
    await expect.poll(rootScreens).toBe(1);
    phone.openLink('velta://oauth/quintara/callback?status=success&code=late');
    await phone.see('Change Avatar');
    await backTo(phone, HOME, 'Change Avatar');
    expect(rootScreens()).toBe(1);
  });

  test('the chat of a notice', async ({ startPhone, service }) => {
    const chats = [{ chatId: 'c1', title: 'A chat', veltaMode: 'pro', messages: ['A question', 'An answer.'] }];
    await service.reset({
      chats,
      settings: { [AGREED]: 'true', 'velta.pro.visible': 'true', 'velta.pro.enabled': 'true' },
    });
    const phone = startPhone();
    await phone.see(HOME);
    await expect.poll(() => service.received('WS *')).not.toEqual([]);
    await service.reply('c1', 'The new reply.');
    await phone.press("There's a new update in your chat");
    await phone.see('An answer.');
    await phone.seeNo('Loading');
    await phone.longPress('A question');
    await phone.see('复制');
    await backTo(phone, 'The new reply.', '复制');
    await backTo(phone, HOME, 'An answer.');
  });

  test('the settings', async ({ startPhone, service }) => {
    await service.reset({ brokers: { accounts: [{ account_id: 'robinhood:1' }] } });
    const phone = startPhone({ hasUpdate: true });
    await phone.press('Menu');
    await phone.press('Setting');

    await visit(phone, 'Language', '繁体中文');
    await visit(phone, 'Log Out', 'Are you sure you want to log out?');
    await visit(phone, 'About RurivUD', 'Check for updates', async () => {
      await visit(phone, 'Check for updates', 'Content update');
      const newerApp = { code: 200, data: { newVersion: '99.0.0' } };
      await service.next({ match: 'GET /configuration/api/versions/latest', body: newerApp });
      await visit(phone, 'Check for updates', 'Update available');
    });
    await visit(phone, 'OTA debug', 'This build');
    await visitWebPage(phone, 'Privacy Policy', /\/policy\/privacy/);
    phone.openAddress('/help');
    await phone.see('Help');
    await backTo(phone, 'Log Out', 'Help');
    await visit(phone, 'My accounts', /^All accounts/, () =>
      visit(phone, 'Robinhood', 'Disconnect', () => visit(phone, 'Disconnect', 'Disconnect Robinhood?')),
    );
    await visit(phone, 'user@example.com', 'Change Avatar', async () => {
      await visit(phone, 'Change Avatar', 'crop-frame');
      await service.next(NEEDS_CAPTCHA);
      await visit(phone, 'Delete account', 'Confirm Account Deletion', async () => {
        await phone.press('Send Code');
        await phone.see('captcha-page');
      });
      await visit(phone, 'Delete account', 'Send Code', () => phone.seeNo('captcha-page'));
      await phone.press('Edit');
      await phone.type('Nickname', 'Neo Trader');
      await visit(phone, 'Save', 'Change your nickname to "Neo Trader"?');
    });
    await backTo(phone, HOME, 'Log Out');
  });
});
