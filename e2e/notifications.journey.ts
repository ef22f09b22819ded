import type { Page } from '@playwright/test';

import { expect, type Service, test } from './fixtures';
import { ask, button, composer, logOut, shown, signIn } from './steps';

const EVENTS = '/bot/api/chats/notification-events';
const TICKET = `POST ${EVENTS}/ws-ticket`;
const BLOCK_READ = 'GET /bot/api/chats/blocks';
const PRO = { 'velta.privacy.policy.agree': 'true', 'velta.pro.visible': 'true', 'velta.pro.enabled': 'true' };

const chats = ['c1', 'c2', 'c3', 'c4'].map((chatId) => ({
  chatId,
  title: `Chat ${chatId}`,
  veltaMode: 'pro',
  messages: ['An old question', 'An old answer.'],
}));

const CURSOR_KEY = '@velta_native/notification_events_cursor:42';
const cursor = (page: Page) => page.evaluate((key) => localStorage.getItem(key), CURSOR_KEY);
const cards = (page: Page) => page.getByText("There's a new update in your chat");

async function open(page: Page, service: Service, path = '/home') {
  await page.goto(path);
  await expect.poll(() => service.received(`WS ${EVENTS}/ws`), { timeout: 30_000 }).not.toEqual([]);
}

test.beforeEach(({ service }) => service.reset({ chats, settings: PRO }));

test('a reply that finishes elsewhere is one tap away', async ({ page, service }) => {
  await open(page, service);
  await service.reply('c1', 'The new reply.');
  await expect(page.getByText('Update', { exact: true })).toBeVisible();
  await cards(page).click();
  await expect(page).toHaveURL('/chat/c1');
  await expect(shown(page, 'The new reply.')).toBeInViewport();
  await expect(shown(page, 'An old answer.')).toBeVisible();
  await expect(cards(page)).toHaveCount(0);

  await service.reply('c2', 'Another reply.');
  await cards(page).click();
  await expect(shown(page, 'Another reply.')).toBeInViewport();
  await expect(page.getByText('The new reply.')).toHaveCount(0);
});

test('a hundred replies of one chat give one card and one reload of the list', async ({ page, service }) => {
  await open(page, service);
  await expect(composer(page)).toBeVisible();
  const listReads = async () => (await service.received('GET /bot/api/chats')).length;
  await expect.poll(listReads).toBeGreaterThan(0);
  await page.waitForLoadState('networkidle');
  const atStart = await listReads();
  await service.reply('c1', 'The first reply.');
  await button(page, 'Dismiss').click();
  await expect(cards(page)).toHaveCount(0);
  await expect.poll(listReads).toBeGreaterThan(atStart);

  const before = await listReads();
  await Promise.all(Array.from({ length: 99 }, () => service.reply('c1', 'Another reply.')));
  await expect.poll(() => service.received(BLOCK_READ)).toHaveLength(100);
  expect(await cards(page).count()).toBe(0);
  await expect.poll(listReads).toBe(before + 1);
  await expect(page).toHaveURL('/home');
});

test('a reply for the chat on screen leaves the answer before it whole', async ({ page, service }) => {
  await open(page, service, '/chat/c1');
  await expect(shown(page, 'An old answer.')).toBeVisible();
  await service.next({ match: 'POST /bot/api/chats*', pieces: ['It begins. ', 'It goes on. '.repeat(60), 'It ends.'] });
  await ask(page, 'A new question');
  await expect(shown(page, /It begins\. It goes on/)).toBeVisible();
  await expect(page.getByText('It ends.')).toHaveCount(0);
  await service.reply('c1', 'The new reply.');
  const whole = /It ends\.[^]*The new reply\./;
  await expect(page.locator('body')).toContainText(whole);
  expect(await cards(page).count()).toBe(0);
  await expect.poll(() => page.evaluate(() => localStorage['chat-msg-cache:s1:42:c1'])).toMatch(whole);
  await page.reload();
  await expect(page.locator('body')).toContainText(whole);
});

test('an answer can be stopped and asked for again although a reply came meanwhile', async ({ page, service }) => {
  await open(page, service, '/chat/c1');
  await expect(shown(page, 'An old answer.')).toBeVisible();
  await service.next({
    match: 'POST /bot/api/chats*',
    pieces: ['It begins. ', 'It goes on. ', 'It ends.'],
    gapMs: 3000,
  });
  await ask(page, 'A new question');
  await expect(shown(page, 'It begins.')).toBeVisible();
  await service.reply('c1', 'The new reply.');
  await expect.poll(() => service.received(BLOCK_READ)).toHaveLength(1);
  await button(page, '停止思考').click();
  await expect(page.locator('body')).toContainText(/The new reply\.[^]*A new question[^]*It begins\./);
  await service.next({ match: 'POST /bot/api/chats*', pieces: ['Another ', 'answer.'] });
  await button(page, 'Regenerate').click();
  await expect(page.locator('body')).toContainText(/The new reply\.[^]*A new question[^]*Another answer\./);
  await expect(page.getByText('It begins.')).toHaveCount(0);
});

test('a reply for a chat that is still loading does not stand alone', async ({ page, service }) => {
  await service.next({ match: 'GET /bot/api/chats/c1', delayMs: 2000, times: 0 });
  await open(page, service, '/chat/c1');
  await expect.poll(() => service.received('GET /bot/api/chats/c1')).not.toEqual([]);
  await service.reply('c1', 'The new reply.');
  await expect(shown(page, 'An old answer.')).toBeVisible();
  await expect(shown(page, 'The new reply.')).toBeVisible();
});

test('without a socket the list brings the reply, quietly', async ({ page, service }) => {
  await service.next({ match: TICKET, status: 500, times: 0 });
  await service.reply('c1', 'The new reply.');
  await page.goto('/home');
  await expect(cards(page)).toBeVisible({ timeout: 30_000 });
  await expect.poll(() => service.received(TICKET), { timeout: 15_000 }).toHaveLength(4);
  expect(await page.getByRole('alert').count()).toBe(0);
});

test.describe('with a cursor that the service does not know', () => {
  test.use({ stored: { [CURSOR_KEY]: 'c-99' } });

  test('the list begins anew, and notices go on', async ({ page, service }) => {
    await service.next({ match: TICKET, status: 500 });
    await service.reply('c1', 'The new reply.');
    await open(page, service);
    await expect(cards(page)).toBeVisible();
    const lists = await service.received(`GET ${EVENTS}`);
    expect(lists.slice(0, 2).map(({ query }) => query.cursor)).toEqual(['c-99', undefined]);
    await service.reply('c2', 'Another reply.');
    await expect.poll(() => cursor(page)).toBe('c-2');
  });
});

test('a reply that could not be read is announced later, also after a restart', async ({ page, service }) => {
  await open(page, service);
  await service.reply('c1', 'The first reply.');
  await expect.poll(() => cursor(page)).toBe('c-1');
  await service.next({ match: BLOCK_READ, status: 500 });
  await service.reply('c2', 'The reply that is not read.');
  await expect.poll(() => service.received(BLOCK_READ)).toHaveLength(2);
  await service.reply('c3', 'The reply after it.');
  await expect.poll(() => service.received(BLOCK_READ)).toHaveLength(3);
  expect(await cursor(page)).toBe('c-1');
  await page.reload();
  await expect(cards(page)).toHaveCount(2, { timeout: 30_000 });
  await expect.poll(() => cursor(page)).toBe('c-3');
});

test('of four notices the newest three show, and go by themselves', async ({ page, service }) => {
  await open(page, service);
  for (const { chatId } of chats) await service.reply(chatId, 'The new reply.');
  await expect.poll(() => service.received(BLOCK_READ)).toHaveLength(4);
  await expect(cards(page)).toHaveCount(3);
  await expect(cards(page)).toHaveCount(0, { timeout: 8000 });
});

test('the next user gets nothing of a reply that was on its way', async ({ page, service }) => {
  let release = () => {};
  const isNextUserHere = new Promise<void>((resolve) => (release = resolve));
  await page.route('**/bot/api/chats/blocks?*', async (route) => {
    const response = await route.fetch();
    await isNextUserHere;
    await route.fulfill({ response });
  });
  await open(page, service, '/me');
  await service.reply('c1', 'The new reply.');
  await expect.poll(() => service.received(BLOCK_READ)).toHaveLength(1);
  await logOut(page);
  await signIn(page, 'pro@example.com');
  release();

  // The Pro account's own notice comes later, and is the only one.
  await expect(cards(page)).toBeVisible({ timeout: 10_000 });
  await cards(page).click();
  await expect(shown(page, 'Your comparison is ready.')).toBeVisible();
  const cursors = await page.evaluate(() => Object.keys(localStorage).filter((key) => key.includes('events_cursor')));
  expect(cursors).toEqual(['@velta_native/notification_events_cursor:7']);
});

test('a push that carries only data is shown, and the token follows the sign-in', async ({ page, service }) => {
  const reports = async () => (await service.received('POST /push/*')).map(({ path }) => path);
  await open(page, service, '/me');
  await expect.poll(reports).toEqual(['/push/api/users/tokens']);
  await page.evaluate(() => window.platformControls!.push!({ custom: '{"title":"Gold","content":"Up 2%"}' }));
  await expect
    .poll(() => page.evaluate(() => window.platformControls!.notifications!.shown))
    .toMatchObject([{ channelId: 'important', title: 'Gold', body: 'Up 2%' }]);

  await logOut(page);
  await expect.poll(reports).toEqual(['/push/api/users/tokens', '/push/api/tokens']);
});
