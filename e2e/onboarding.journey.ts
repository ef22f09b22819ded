import type { Page } from '@playwright/test';

import type { PlatformControls } from '../platform/controls';
import { expect, leaveApp, test } from './fixtures';
import { answerQuestion, button, logOut, option, shown, walkThroughOnboarding } from './steps';

const STORE_ANSWER = 'POST /configuration/api/question/answers';

const heading = (page: Page, name: string) => page.getByRole('heading', { name });
const firstQuestion = (page: Page) => heading(page, 'How much experience do you have in trading?');
const nicknameQuestion = (page: Page) => heading(page, 'How should I address you?');
const pressPhoneBack = (page: Page) => page.evaluate(() => window.platformControls?.back?.());
const notifications = (page: Page) => page.evaluate(() => window.platformControls?.notifications);

async function register(page: Page, controls: PlatformControls = {}) {
  await page.addInitScript((orders) => (window.platformControls = orders), controls);
  await page.goto('/');
  await button(page, 'Get Started').click();
  await page.getByRole('textbox', { name: 'Your email' }).fill('new@example.com');
  await button(page, 'Continue').click();
  await page.getByRole('textbox', { name: 'Enter verification code' }).fill('123456');
  await expect(firstQuestion(page)).toBeVisible();
}

test.use({ signedIn: false });

test('a new user answers everything and arrives on home', async ({ page, service }) => {
  await register(page, { notifications: { permission: 'refused' } });
  await expect(button(page, 'Continue')).toBeDisabled();
  await expect(page.getByRole('progressbar')).toHaveAttribute('aria-valuemax', '5');
  await option(page, 'Pro').click();
  await expect(shown(page, 'Got it. Focus on data and strategies, no fluff.')).toHaveAttribute('aria-live', 'polite');
  await button(page, 'Continue').click();

  await option(page, 'US Stocks').click();
  await option(page, 'Other').click();
  await expect(page.getByRole('textbox', { name: 'Other markets you follow' })).toBeFocused();
  await expect(button(page, 'Continue')).toBeDisabled();
  await page.keyboard.type('FX');
  await page.evaluate(() => Object.assign(window.platformControls ?? {}, { keyboardHeight: 300 }));
  await expect.poll(async () => (await button(page, 'Continue').boundingBox())?.y).toBeLessThan(844 - 300 - 50);
  await expect(page.getByRole('textbox', { name: 'Other markets you follow' })).toBeInViewport({ ratio: 1 });
  await button(page, 'Continue').click();
  await answerQuestion(page, 'Swing Trading');
  await answerQuestion(page, 'YouTube');

  await expect(nicknameQuestion(page)).toBeVisible();
  await page.getByRole('textbox', { name: 'Enter your nickname' }).fill('Maverick');
  await button(page, 'This one.').click();
  await expect(shown(page, 'Maverick, Glad to meet you')).toBeVisible();
  await expect(heading(page, 'Your Velta is ready.')).toBeVisible();
  await expect(page).toHaveURL(/\/home$/);
  await expect(shown(page, "Analyze swing opportunities from this week's moves and news in US stocks")).toBeVisible();

  const answers = (await service.received(STORE_ANSWER)).map(({ body }) => body[0].answer);
  expect(answers).toEqual(['3', '["1","999##FX"]', '["2"]', '5']);
  await leaveApp(page);
  expect(await service.reported('onboarding_complete')).toMatchObject([{ notification_status: 'denied' }]);
});

test('an answer that the service did not store is kept, also over a reload', async ({ page, service }) => {
  await register(page);
  await service.next({ match: STORE_ANSWER, body: { code: 500 } });
  await answerQuestion(page, 'Pro');
  await expect(shown(page, "Couldn't save your progress. Please try again.")).toBeVisible();
  await expect(button(page, 'Try again')).toBeEnabled();

  await page.reload();
  await expect(option(page, 'Pro')).toBeChecked();
  await button(page, 'Continue').click();
  await expect(heading(page, 'What markets are you focusing on?')).toBeVisible();
});

test('notifications are asked for without a press, and back leads through the questions', async ({ page }) => {
  await register(page);
  await pressPhoneBack(page);
  await expect(firstQuestion(page)).toBeVisible();
  for (const title of ['Pro', 'US Stocks', 'Swing Trading']) await answerQuestion(page, title);
  await option(page, 'YouTube').click();
  // The step shows for half a second only, so the page itself watches for it.
  const buttonsOfStep = page.waitForFunction(
    () =>
      document.body.innerText.includes('Let Velta notify you when a task is done') &&
      [...document.querySelectorAll('[role=button]')]
        .filter((each) => each.checkVisibility())
        .map((each) => each.ariaLabel),
  );
  await button(page, 'Continue').click();
  expect(await (await buttonsOfStep).jsonValue()).toEqual(['Back']);
  await expect(nicknameQuestion(page)).toBeVisible();
  expect(await notifications(page)).toMatchObject({ permission: 'granted' });

  await button(page, 'Back').click();
  await expect(heading(page, 'How did you find us?')).toBeVisible();
  await expect(option(page, 'YouTube')).toBeChecked();
  await button(page, 'Continue').click();
  await expect(button(page, 'Skip')).toBeEnabled();
  await pressPhoneBack(page);
  await expect(option(page, 'YouTube')).toBeChecked();
});

test('a scene plays without any component being drawn, and holds still with reduced motion', async ({ page }) => {
  await page.addInitScript(() => {
    let commits = 0;
    const hook = { supportsFiber: true, inject: () => 1, onCommitFiberRoot: () => commits++ };
    Object.assign(window, { __REACT_DEVTOOLS_GLOBAL_HOOK__: hook, commits: () => commits });
  });
  const watchScene = () =>
    page.evaluate(async () => {
      const { commits } = window as unknown as { commits: () => number };
      const before = commits();
      const poses = new Set<string | undefined>();
      for (let frame = 0; frame < 30; frame++) {
        await new Promise(requestAnimationFrame);
        poses.add(document.querySelector('svg[viewBox="0 0 112 64"]')?.innerHTML);
      }
      return { moves: poses.size > 1, counting: before > 0, drawings: commits() - before };
    });
  await register(page);
  await option(page, 'Pro').click();
  await expect.poll(watchScene).toEqual({ moves: true, counting: true, drawings: 0 });
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await expect.poll(watchScene).toMatchObject({ moves: false });
});

test('once allowed, pushes show and the device token follows the sign-in', async ({ page, service }) => {
  const reports = async () => (await service.received('POST /push/*')).map(({ path, body }) => [path, body]);
  const report = { token: 'browser-push-token', channelType: 1 };
  await register(page);
  await walkThroughOnboarding(page);
  await expect.poll(reports).toEqual([['/push/api/users/tokens', report]]);

  const custom = JSON.stringify({ msgId: 'm1', title: 'Task complete', content: 'Your briefing is ready' });
  await page.evaluate((data) => window.platformControls?.push?.(data), { custom });
  expect((await notifications(page))?.shown).toMatchObject([
    { channelId: 'important', title: 'Task complete', body: 'Your briefing is ready' },
  ]);

  await button(page, 'Menu').click();
  await button(page, 'Setting').first().click();
  await logOut(page);
  await expect.poll(reports).toEqual([
    ['/push/api/users/tokens', report],
    ['/push/api/tokens', report],
  ]);
});
