import type { Page } from '@playwright/test';

import { expect, type Service, test } from './fixtures';
import { ask, button, composer, QUESTION, shown } from './steps';

const idOf = (chat: number) => `65f0c1a2b3c4d5e6000000a${chat}`;

/** Its answers differ in height, so that no guess fits them all. */
const chatOf = (chat: number, count: number) => ({
  chatId: idOf(chat),
  title: `Chat ${chat}`,
  messages: Array.from({ length: count }, (_, index) =>
    index % 2 ? `${'A line.\n\n'.repeat(3 + (index % 7) * 2)}End ${chat}.${index + 1}.` : `Question ${index + 1}?`,
  ),
});

const mask = (page: Page) => page.getByRole('progressbar', { name: 'Loading' });
const chatReads = async (service: Service) =>
  (await service.received('GET /bot/api/chats/*')).flatMap(({ path }) => /[0-9a-f]{24}$/.exec(path) ?? []);

async function open(page: Page, path: string) {
  await page.goto(path);
  await expect(composer(page)).toBeVisible({ timeout: 30_000 });
}

async function pickChat(page: Page, chat: number) {
  await button(page, 'Menu').click();
  await button(page, `Chat ${chat}`).click();
  await expect(page).toHaveURL(`/chat/${idOf(chat)}`);
}

async function openHit(page: Page, text: string) {
  await button(page, 'Menu').click();
  await button(page, 'Search chat history').click();
  await page.locator('input:visible').fill(text);
  await page.getByRole('button', { name: text }).click();
  await expect(button(page, 'Scroll to bottom')).toBeVisible();
  await expect(mask(page)).toHaveCount(0);
  await expect(shown(page, text)).toBeInViewport();
}

async function expectAboveComposer(page: Page, text: string) {
  await expect(async () => {
    const [box, field] = [await shown(page, text).boundingBox(), await composer(page).boundingBox()];
    expect(box!.y).toBeGreaterThan(0);
    expect(box!.y + box!.height).toBeLessThan(field!.y);
  }).toPass({ timeout: 10_000 });
}

test('rounds through home leave one chat, and back leads home', async ({ page, service }) => {
  await service.reset({ chats: [1, 2, 3, 4, 5].map((chat) => chatOf(chat, 2)) });
  await open(page, '/');
  for (const chat of [1, 2, 3]) {
    await pickChat(page, chat);
    await expect(shown(page, `End ${chat}.2.`)).toBeVisible();
    await button(page, 'Home').click();
  }
  await button(page, 'New chat').click();
  await pickChat(page, 4);
  await expect(shown(page, 'End 4.2.')).toBeVisible();
  await pickChat(page, 5);
  await expect(shown(page, 'End 5.2.')).toBeVisible();
  expect(await chatReads(service)).toEqual([1, 2, 3, 4, 5].map(idOf));
  await expect(page.getByText(/^End /)).toHaveCount(1);

  await expect(mask(page)).toHaveCount(0);
  await shown(page, 'Question 1?').click({ delay: 600 });
  await button(page, '修改').click();
  await page.goBack();
  await expect(page).toHaveURL('/home');
  await page.goForward();
  await expect(shown(page, 'End 5.2.')).toBeVisible();
  await expect(button(page, '取消修改')).toHaveCount(0);
});

test('a chat of 1,000 messages is first seen at its end, and a hit at its message', async ({ page, service }) => {
  await service.reset({ chats: [chatOf(1, 1000)] });
  await open(page, '/');
  const firstSeen = page.waitForFunction(() => {
    if (document.querySelector('[aria-label=Loading]')) return undefined;
    const inView = [...document.querySelectorAll('[dir=auto]')].filter((text) => {
      const { top, height } = text.getBoundingClientRect();
      return /^End 1\./.test(text.textContent ?? '') && height > 0 && top > 0 && top < innerHeight;
    });
    return inView.at(-1)?.textContent;
  });
  await pickChat(page, 1);
  expect(await (await firstSeen).jsonValue()).toBe('End 1.1000.');

  await openHit(page, 'Question 501?');
  await button(page, 'Focus input').click();
  await composer(page).pressSequentially('Still here', { delay: 50 });
  await expect(shown(page, 'Question 501?')).toBeInViewport();
  await button(page, 'Scroll to bottom').click();
  await expectAboveComposer(page, 'End 1.1000.');
});

test('a question from further up comes into view with its answer', async ({ page, service }) => {
  await service.reset({ chats: [chatOf(1, 20)] });
  await open(page, `/chat/${idOf(1)}`);
  await expect(shown(page, 'End 1.20.')).toBeInViewport();
  const askAndSee = async (question: string, answer: string) => {
    await service.next({ match: QUESTION, pieces: [answer] });
    await ask(page, question);
    await expect(shown(page, answer)).toBeAttached();
    await expectAboveComposer(page, question);
    await expectAboveComposer(page, answer);
    await expect(button(page, 'Scroll to bottom')).toBeHidden();
  };

  await page.mouse.move(195, 400);
  await expect(async () => {
    await page.mouse.wheel(0, -20_000);
    await expect(shown(page, 'Question 1?')).toBeInViewport({ timeout: 500 });
  }).toPass();
  await askAndSee('From the top', 'First answer.');
  await openHit(page, 'Question 3?');
  await askAndSee('From a hit', 'Second answer.');
});

test('a question that a reload has cut off is asked again; its address breaks in the bubble', async ({
  page,
  service,
}) => {
  const question = `See https://example.com/${'a1b2c3'.repeat(20)}`;
  await open(page, '/chat');
  await service.next({ match: QUESTION, delayMs: 20_000, status: 500 });
  await ask(page, question);
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain('a1b2c3');
  await open(page, page.url());
  // The closed drawer lists the question, too.
  const bubble = page.locator(':not([inert] *)').and(page.getByText(/^See /)).filter({ visible: true });
  expect((await bubble.boundingBox())!.x).toBeGreaterThan(80);
  await service.next({ match: QUESTION, pieces: ['Seen.'] });
  await button(page, 'Regenerate').click();
  await expect(shown(page, 'Seen.')).toBeVisible();
  await expect(page).toHaveURL(/\/chat\/[0-9a-f]{24}$/);
});

test('only the button of a failed load loads again; a stopped answer is asked again', async ({ page, service }) => {
  await service.reset({ chats: [chatOf(1, 2)] });
  await service.next({ match: `GET /bot/api/chats/${idOf(1)}`, status: 500 });
  await open(page, `/chat/${idOf(1)}`);
  const failure = shown(page, 'Unable to load this chat');
  await expect(failure).toBeVisible();
  await ask(page, 'slow');
  await expect(shown(page, /Your mix/)).toBeVisible();
  await expect(failure).toBeHidden();
  await button(page, '停止思考').click();
  await service.next({ match: QUESTION, pieces: ['Another answer.'] });
  await button(page, 'Regenerate').click();
  await expect(shown(page, 'Another answer.')).toBeVisible();
});
