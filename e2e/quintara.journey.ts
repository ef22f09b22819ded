import type { Page } from '@playwright/test';

import { buildQuintaraH5Inject, QUINTARA_OAUTH_WEBVIEW_INJECT_BEFORE } from '../quintara-link/web/pageScripts';
import { expect, leaveApp, type Service, test } from './fixtures';
import { ask, button, composer, logOut, shown } from './steps';

const STATUS = 'GET /bot/api/velta-auth/status';
const SWITCH = 'POST /bot/api/velta-auth/switch-live';
const OFFER = '[Enable trading](quintara://auth)';
const FAILED = 'Quintara authorization failed. Please try again.';

const webPage = (page: Page) => page.locator('iframe[src]:visible');
const pressOnPage = (page: Page, name: string) =>
  webPage(page).contentFrame().getByRole('button', { name, exact: true }).click();
const enable = (page: Page) => button(page, /Enable$/);
const account = (page: Page, name: RegExp) => page.getByRole('radio', { name });
const profileReads = async (service: Service) =>
  (await service.received(STATUS)).filter(({ query }) => query.with_profile === '1');

function gate() {
  let open = () => {};
  const opened = new Promise<void>((resolve) => (open = resolve));
  return { open, opened };
}

async function getAnswer(page: Page, service: Service, answer: string) {
  await service.next({ match: 'POST /bot/api/chats*', pieces: [answer] });
  await ask(page, 'Show me');
  await expect(button(page, 'Like')).toBeVisible();
}

async function openChatWith(page: Page, service: Service, answer: string) {
  await page.goto('/home');
  await expect(composer(page)).toBeVisible({ timeout: 30_000 });
  await getAnswer(page, service, answer);
}

async function expectChat(page: Page) {
  await expect(page.locator('iframe[src]')).toHaveCount(0);
  await expect(button(page, 'Like')).toBeVisible();
}

test('a link is left in every way, then made, and its account switched', async ({ page, service }) => {
  await openChatWith(page, service, OFFER);
  await expect(shown(page, 'Enable trading')).toBeVisible();
  await composer(page).fill('Half a thought');
  const chatAddress = page.url();
  const answer = await button(page, 'Like').elementHandle();

  const waysOut = [
    () => pressOnPage(page, 'Decline'),
    () => button(page, '返回').click(),
    () => page.keyboard.press('Escape'),
    () => page.goBack(),
  ];
  for (const leave of waysOut) {
    await enable(page).click();
    await expect(webPage(page)).toBeVisible();
    await leave();
    await expectChat(page);
    await expect(page.getByRole('alert')).toHaveCount(0);
  }
  await service.next({ match: STATUS, delayMs: 1000 });
  await enable(page).click();
  await expect(enable(page)).toHaveAttribute('aria-busy', 'true');
  await pressOnPage(page, 'Fail');
  await expect(shown(page, FAILED)).toBeVisible();

  await enable(page).click();
  await pressOnPage(page, 'Allow');
  for (const text of [
    'Quintara authorization successful',
    'Quintara account',
    /^Ann$/,
    'QV ID: 880001',
    'Live account',
  ]) {
    await expect(shown(page, text)).toBeVisible();
  }
  expect((await service.received('GET /oauth/velta')).at(-1)?.query.auth_request_token).toBe('a+b/c%==');
  expect([page.url(), await answer?.isVisible()], 'the very same chat').toEqual([chatAddress, true]);
  await expect(composer(page)).toHaveValue('Half a thought');

  const question = page.getByRole('dialog', { name: 'Switch to your Paper account?' });
  await button(page, 'Switch to paper').click();
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(question).toBeHidden();
  expect(await service.received(SWITCH)).toEqual([]);
  await button(page, 'Switch to paper').click();
  await question.getByRole('button', { name: 'Switch account' }).click();
  await expect(shown(page, 'Switched to your Paper account')).toBeVisible();
  await expect(button(page, 'Switch to live')).toBeVisible();

  await page.goBack();
  await expect(page).toHaveURL(/\/home$/);
  await leaveApp(page);
  const results = (await service.reported('qv_bind_result')).map(({ status, cancel_type }) => cancel_type ?? status);
  expect(results).toEqual(['quintara_deny', 'close_button', 'gesture', 'gesture', 'fail', 'success']);
});

test('a person with paper accounts links the live one and picks between them', async ({ page, service }) => {
  await service.reset({ quintara: { hasPaperAccounts: true } });
  await openChatWith(page, service, OFFER);
  const paper = account(page, /Paper account/);
  await expect(paper).toContainText(/Current.*Virtual cash: \$1,000,000/);
  await button(page, /Link Quintara$/).click();
  await pressOnPage(page, 'Allow');
  await expect(account(page, /Quintara account/)).toContainText('Live · Current');

  await paper.click();
  await expect(paper).toBeChecked();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect((await service.received(SWITCH)).map(({ body }) => body)).toEqual([{ live: false }]);

  // The service switches, but its reply is lost.
  await page.route(/switch-live/, (route) => route.fetch().then(() => route.abort()));
  await account(page, /Quintara account/).click();
  await expect(account(page, /Quintara account/)).toBeChecked();
});

test('a deposit opens another page above itself, and ends well or with a notice', async ({ page, service }) => {
  await openChatWith(page, service, '[Add money](quintara://deposit)');
  await button(page, /Deposit$/).click();
  await expect(button(page, '返回')).toBeVisible();
  await pressOnPage(page, 'Open page');
  await expect(webPage(page).contentFrame().getByRole('heading', { name: 'Terms of Service' })).toBeVisible();
  await page.goBack();
  await pressOnPage(page, 'Done');
  await expectChat(page);
  await expect(page.getByRole('alert')).toHaveCount(0);
  expect(await service.received('GET /sso/handoff')).toHaveLength(1);

  await button(page, /Deposit$/).click();
  await pressOnPage(page, 'Fail');
  await expect(shown(page, FAILED)).toBeVisible();
});

test('a page that is left before its code has come can be opened again', async ({ page, service }) => {
  await openChatWith(page, service, OFFER);
  const code = gate();
  await page.route(/screens-.*\.js/, (route) => code.opened.then(() => route.continue()));
  await enable(page).click();
  await page.waitForURL(/quintara-oauth/);
  await expect(page.locator('iframe[src]')).toHaveCount(0);
  await page.goBack();
  await expectChat(page);
  code.open();
  await enable(page).click();
  await pressOnPage(page, 'Allow');
  await expect(shown(page, 'QV ID: 880001')).toBeVisible();
});

test('a late status of the person before shows to nobody', async ({ page, service }) => {
  await service.reset({ quintara: { linked: true } });
  const annsReply = gate();
  await page.route(
    /velta-auth\/status/,
    async (route) => {
      const response = await route.fetch();
      await annsReply.opened;
      await route.fulfill({ response });
    },
    { times: 1 },
  );
  await openChatWith(page, service, OFFER);
  await button(page, 'Menu').click();
  await button(page, 'Setting').last().click();
  await logOut(page);
  await button(page, 'Get Started').click();
  await page.getByRole('textbox', { name: 'Your email' }).fill('pro@example.com');
  await button(page, 'Continue').click();
  await service.next({ match: STATUS, body: { code: 200, data: { authorized: false } } });
  await page.getByRole('textbox', { name: 'Enter verification code' }).fill('123456');
  await page.waitForURL(/\/home$/);
  const sawAnn = await page.evaluateHandle(() => {
    const seen = { ann: false };
    const look = () => (seen.ann ||= /Ann|880001/.test(document.body.innerText));
    new MutationObserver(look).observe(document.body, { subtree: true, childList: true, characterData: true });
    return seen;
  });

  await getAnswer(page, service, OFFER);
  await expect(enable(page)).toBeVisible();
  const arrived = page.waitForResponse(/velta-auth\/status/);
  annsReply.open();
  await (await arrived).finished();
  await enable(page).click();
  await expect(webPage(page)).toBeVisible();
  expect((await service.received(STATUS)).at(-1)?.query, 'asks as somebody without a link').toEqual({});
  expect(await sawAnn.jsonValue()).toEqual({ ann: false });
});

test('cards share one read of the status, and a tile opens the trading app if it is there', async ({
  page,
  service,
}) => {
  await openChatWith(page, service, `${OFFER}\n\nOr here:\n\n${OFFER}\n\nOr:\n\n${OFFER}\n\n$card$symbol[AAPL]$/card$`);
  await expect(enable(page)).toHaveCount(3);
  expect(await profileReads(service)).toHaveLength(1);

  const opened = () => page.evaluate(() => window.platformControls?.opened ?? []);
  await button(page, /AAPL/).click();
  expect(await opened()).toEqual([]);
  await page.evaluate(() => Object.assign((window.platformControls ??= {}), { apps: ['quintara'] }));
  await button(page, /AAPL/).click();
  await expect.poll(opened).toEqual(['quintara://client/deeplink?target=stockDetail&market=US&symbol=AAPL']);
});

for (const { path, script, atStart, style } of [
  {
    path: '/oauth/velta',
    script: QUINTARA_OAUTH_WEBVIEW_INJECT_BEFORE,
    atStart: ['velta-webview-ready', 'velta-webview-layout'],
    style: 'velta-oauth-webview-layout',
  },
  {
    path: '/sso/handoff',
    script: buildQuintaraH5Inject(),
    atStart: ['velta-webview-ready'],
    style: 'velta-qv-h5-layout',
  },
]) {
  test(`the script of ${path} runs once, and tells of each change of route`, async ({ page }) => {
    await page.addInitScript(`window.posted = [];
      window.ReactNativeWebView = { postMessage: (text) => posted.push(JSON.parse(text).type) };
      ${script}`);
    await page.goto(path);
    expect(await page.evaluate(script)).toBe(true);
    await page.evaluate(
      `history.pushState({}, '', '?step=2'); history.replaceState({}, '', '?step=3'); history.back()`,
    );
    await expect.poll(() => page.evaluate('posted')).toEqual([...atStart, ...Array(3).fill('velta-webview-nav')]);
    expect(await page.evaluate(`[...document.querySelectorAll('style[id]')].map(({ id }) => id)`)).toEqual([
      'velta-webview-safe-area',
      style,
    ]);
    await expect(page.locator('html')).toHaveAttribute('data-velta-webview', '1');
  });
}
