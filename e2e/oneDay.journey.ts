import { join } from 'node:path';

import type { Page } from '@playwright/test';

import { allow, connect } from './brokerSteps';
import { expect, test } from './fixtures';
import { ask, button, composer, drag, option, shown, signIn, walkThroughOnboarding } from './steps';

const see = (page: Page, text: string | RegExp) => expect(shown(page, text)).toBeVisible({ timeout: 15_000 });
const field = (page: Page, name: string) => page.getByRole('textbox', { name });
const dialogButton = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true });

/** A chat takes the next question when the last answer stands. */
async function expectAnswers(page: Page, count: number) {
  await expect(button(page, 'Like')).toHaveCount(count, { timeout: 20_000 });
}

async function register(page: Page) {
  await page.goto('/');
  await button(page, 'Get Started').click();
  await field(page, 'Your email').fill('maverick@example.com');
  await button(page, 'Continue').click();
  await field(page, 'Enter verification code').fill('123456');
  await walkThroughOnboarding(page, 'Maverick');
}

async function askFirstPrompt(page: Page) {
  await shown(page, /^Analyze swing opportunities/).click();
  await page.getByRole('checkbox', { name: /User Privacy Policy/ }).click();
  await page.getByRole('checkbox', { name: /third-party AI providers/ }).click();
  await button(page, 'Agree and Continue').click();
  await expectAnswers(page, 1);
  await button(page, 'Home').click();
}

async function browseHome(page: Page) {
  await button(page, 'Next brief').click();
  await see(page, '2 / 3');
  await page.getByTestId('home-feed').evaluate((feed) => (feed.scrollTop = 0));
  const frontCard = page.getByTestId('hot-card').and(page.locator(':not([aria-hidden="true"])'));
  await drag(page, { x: 195, y: 340 }, { x: -120 });
  await expect(frontCard).toContainText('Crude');
  await expect(frontCard).toHaveCSS('transform', 'matrix(1, 0, 0, 1, 0, 0)');
  await frontCard.getByRole('button', { name: 'Analyze Trade Strategy' }).last().click();
  await see(page, /^Give me a full breakdown of this trading hotspot: Producers extend/);
  await expectAnswers(page, 1);
}

async function askAboutPicture(page: Page) {
  await button(page, '添加附件').click();
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Photos').click();
  await (await chooser).setFiles(join(__dirname, '../src/assets/app/icon.png'));
  await expect(button(page, '查看图片')).toHaveText('');
  await ask(page, 'What does this show?');
  await expect(button(page, 'icon.png')).toBeVisible();
  await expectAnswers(page, 2);
}

async function placeOrder(page: Page) {
  await button(page, 'New chat').click();
  await ask(page, 'trade idea');
  await see(page, '189.50');
  await expect(button(page, 'Expand chart')).toBeVisible();
  await expectAnswers(page, 1);
  await button(page, /^Confirm Order/).click();
  await see(page, 'Filled');
  await expectAnswers(page, 2);
}

async function connectAccounts(page: Page) {
  await button(page, 'Connect brokerage').click();
  await allow(page, connect(page, 'Webull'));
  await see(page, 'Done reading your Webull account');
  await button(page, 'Webull').click();
  await shown(page, 'Connect more brokers').click();
  await connect(page, 'Quintara').click();
  await button(page, 'Link now').click();
  await page.locator('iframe[src]:visible').contentFrame().getByRole('button', { name: 'Allow' }).click();
  await see(page, 'Connected and switched to Quintara · Can trade');
  await button(page, 'Home').click();
}

async function joinWaitlist(page: Page) {
  await button(page, 'JOIN WAITLIST').click();
  await expect(field(page, 'Email')).toHaveValue('maverick@example.com');
  await field(page, 'Phone number').fill('2015550123');
  await option(page, 'No').click();
  await page.getByRole('checkbox').click({ position: { x: 8, y: 8 } });
  await button(page, 'JOIN WAITLIST').click();
  await expect(page.getByRole('heading', { name: 'Your spot is registered.' })).toBeVisible();
}

async function changeSettingsAndLeave(page: Page) {
  await button(page, 'Menu').click();
  await button(page, 'Setting').last().click();
  await button(page, /maverick@example\.com/)
    .last()
    .click();
  await button(page, 'Edit').click();
  await page.getByRole('textbox').filter({ visible: true }).last().fill('Neo Trader');
  await button(page, 'Save').click();
  await dialogButton(page, 'Confirm').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.goBack();
  await button(page, /^Language/).click();
  await dialogButton(page, '简体中文').click();
  await see(page, '关于 RurivUD');
  await button(page, /^语言/).click();
  await dialogButton(page, 'English').click();
  await button(page, 'Log Out').click();
  await dialogButton(page, 'Log Out').click();
}

const TRACES = /maverick|Neo Trader|Webull|2015550123|icon\.png|trade idea|Analyze swing|Your spot is registered/i;

test.use({ signedIn: false, actionTimeout: 20_000 });

test("one person's day leaves nothing for the next person to see", async ({ page }) => {
  test.setTimeout(180_000);
  for (const step of [
    register,
    askFirstPrompt,
    browseHome,
    askAboutPicture,
    placeOrder,
    connectAccounts,
    joinWaitlist,
    changeSettingsAndLeave,
  ]) {
    await test.step(step.name, () => step(page));
  }

  await signIn(page, 'user@example.com');
  await expect(composer(page)).toHaveValue('');
  await expect(button(page, 'JOIN WAITLIST')).toBeAttached();
  await button(page, 'Menu').click();
  await see(page, 'Market today');
  expect(await page.locator('body').textContent()).not.toMatch(TRACES);
  const stored = await page.evaluate(() => Object.entries(localStorage));
  // Each person's own questionnaire stays on the device, so that it is not asked again.
  const kept = /^velta:onboarding:/;
  expect(stored.filter(([key, value]) => !kept.test(key) && TRACES.test(key + value))).toEqual([]);
});
