/*
 * Drives the app through a browser to see that it can be used with a screen reader, a keyboard and
 * little room. One long journey goes from screen to screen and lets axe look at them; its steps
 * start where the last one ended, so their order matters. The other tests press Tab through a
 * small window, and check that dialogs keep their buttons in view when the window is low or the
 * keyboard is up. Findings of axe are soft failures, so one run can gather those of several
 * screens.
 */
import AxeBuilder from '@axe-core/playwright';
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { answerQuestion, APPLE_ORDER, ask, button, composer, logOut, openHome, option, shown } from './steps';

const card = (type: string, params: string) => `$card$${type}[${params}]$/card$`;
/**
 * A word of 24 characters without a space, so the code line made of five of them is 120 characters
 * long and has no place to wrap between words.
 */
const WIDE = 'Quarterly_revenue_growth';
/**
 * Sent as one answer that holds a table, a code block and cards of several types, so a single
 * check covers them together.
 */
const ANSWER = [
  `# Outlook\n\n| ${WIDE} | ${WIDE} | ${WIDE} |\n|-|-|-|\n| 1 | 2 | 3 |\n\n\`\`\`\n${WIDE.repeat(5)}\n\`\`\`\n\n`,
  card('symbol', 'AAPL,TSLA'),
  card('placeOrder', JSON.stringify([APPLE_ORDER, APPLE_ORDER])),
  card('orderDetail', '1001,1002'),
  card('voskstarId', '7,8'),
  card('aiPortfolio', JSON.stringify({ title: 'Calm', portfolioDetails: [{ symbol: 'AAPL', percentage: 1 }] })),
  card('chart', 'r_5f3a9c1e7b2d4068a1c3e5f7'),
];

/** The colours are the brand's, and the pages in frames are not ours. The rule for names is experimental, so opt-in. */
async function expectAccessible(page: Page, screen: string, { namesHoldText = false } = {}) {
  const rules = { 'color-contrast': { enabled: false }, 'label-content-name-mismatch': { enabled: namesHoldText } };
  // Legacy mode lets axe finish inside the page under test instead of opening a blank one for
  // that.
  const { violations } = await new AxeBuilder({ page }).options({ rules, iframes: false }).setLegacyMode().analyze();
  // Minor and moderate findings are let through. The others are listed with the HTML of their
  // elements, so the failure shows where to look.
  const faults = violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
  expect.soft(faults, screen).toEqual([]);
}

/**
 * Checks an open dialog and then closes it. The close step must really remove it, since what
 * follows needs the page underneath; callers pass another way, such as Escape, where Cancel isn't
 * the one wanted.
 */
async function expectAccessibleDialog(page: Page, name: string | RegExp, close = () => button(page, 'Cancel').click()) {
  await expect(page.getByRole('dialog', { name })).toBeVisible();
  await expectAccessible(page, String(name));
  // An element hidden from screen readers that still takes Tab would leave a person on something
  // that is never announced.
  const unseenStops = page.locator('[role=dialog] [aria-hidden=true][tabindex="0"]');
  await expect.soft(unseenStops, `${name}: Tab stops on nothing that is hidden`).toHaveCount(0);
  await close();
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

test('the main screens can be used without eyes or fingers', async ({ page, service }) => {
  // Triples the time limit, as this one test covers the whole way through the app.
  test.slow();
  const escape = () => page.keyboard.press('Escape');
  await openHome(page);
  await expectAccessible(page, 'home');
  // Calling focus() on something that can't take it does nothing, so the assertion after it shows
  // whether the closed drawer is really out of reach.
  await button(page, 'Search chat history').focus();
  await expect(button(page, 'Search chat history'), 'the closed drawer takes no focus').not.toBeFocused();
  await expect(button(page, /Cloud/), 'the headline of the hot card in front is said').toBeVisible();
  const hiddenCard = page.locator('[data-testid="hot-card"][aria-hidden="true"] [role="button"]').first();
  await hiddenCard.focus();
  await expect(hiddenCard, 'a hot card behind takes no focus').not.toBeFocused();

  await button(page, 'Connect your brokerage').click();
  await expectAccessibleDialog(page, 'Connect a brokerage', () => button(page, 'Close').click());
  await button(page, 'JOIN WAITLIST').click();
  await expect(page.getByRole('checkbox', { name: /Privacy Policy/ })).toBeVisible();
  await expectAccessible(page, 'the waitlist');
  await button(page, 'Back to Velta Pro card').first().click();

  await button(page, 'New chat').click();
  await expect(page).toHaveURL(/\/chat/);
  await expect(composer(page)).toBeVisible();
  await expectAccessible(page, 'a new chat');
  await service.next({ match: 'POST /bot/api/chats*', pieces: ANSWER });
  await ask(page, 'Show me');
  await expect(button(page, 'Like')).toBeVisible({ timeout: 15_000 });
  await expect(page.getByRole('img', { name: 'Revenue' })).toBeVisible();
  await expectAccessible(page, 'an answer with cards');
  await button(page, 'Expand chart').click();
  await expectAccessibleDialog(page, 'Revenue', escape);

  await button(page, 'Menu').click();
  // Holding the button for 800 ms makes a long press, which opens the chat's menu instead of the
  // chat.
  await button(page, 'Gold this week').click({ delay: 800 });
  await expectAccessible(page, 'the drawer with the menu of a chat', { namesHoldText: true });
  await button(page, 'Rename').click();
  await expectAccessibleDialog(page, 'Rename');
  await button(page, 'Gold this week').click({ delay: 800 });
  await button(page, 'Delete').click();
  await expectAccessibleDialog(page, /Delete/i);
  await button(page, 'Search chat history').click();
  await page.getByRole('textbox', { name: 'Search chat history' }).fill('inventories');
  await expect(button(page, /inventories/)).toBeVisible();
  await expectAccessible(page, 'the search', { namesHoldText: true });
  await button(page, 'Cancel').click();

  await button(page, 'Setting').click();
  await expect(button(page, 'Log Out')).toBeVisible();
  await expectAccessible(page, 'the settings');
  await button(page, /^Language/).click();
  await expectAccessibleDialog(page, 'Language', escape);
  await button(page, /user@example\.com/).click();
  await expect(button(page, 'Edit')).toBeVisible();
  await expectAccessible(page, 'the account');
  await button(page, 'Delete account').click();
  await expectAccessibleDialog(page, 'Confirm Account Deletion');
  await button(page, '返回').click();
  await logOut(page);

  await expect(button(page, 'Get Started')).toBeVisible();
  await expectAccessible(page, 'welcome');
  await button(page, 'Get Started').click();
  await page.getByRole('tab', { name: 'Phone' }).click();
  await button(page, /^\+\d+$/).click();
  await expect(button(page, /^Canada/)).toBeVisible();
  await expectAccessible(page, 'the countries');
  await button(page, /^Canada/).click();
  await page.getByRole('tab', { name: 'Email' }).click();
  await page.getByRole('textbox', { name: 'Your email' }).fill('new@example.com');
  await expectAccessible(page, 'the sign-in');
  await button(page, 'Continue').click();
  const code = page.getByRole('textbox', { name: 'Enter verification code' });
  await code.waitFor();
  await expectAccessible(page, 'the code');
  await code.fill('123456');

  // Each answer stands for the question it belongs to: waiting for it shows that the question is
  // on screen, and giving it leads on to the next.
  for (const answer of ['Pro', 'US Stocks', 'Swing Trading', 'YouTube']) {
    await option(page, answer).waitFor();
    await expectAccessible(page, `the question with "${answer}"`, { namesHoldText: true });
    await answerQuestion(page, answer);
  }
  await button(page, 'Skip').waitFor();
  await expectAccessible(page, 'the nickname');
  await button(page, 'Skip').click();
  await expect(shown(page, /^Later$/)).toBeVisible({ timeout: 15_000 });
  await expectAccessible(page, 'the first visit of home');
  await shown(page, /^Later$/).click();
  await ask(page, 'Hello');
  // This account is new, so its first question brings up the privacy dialog.
  await expectAccessibleDialog(page, /Privacy/i, escape);
});

/** Nothing where the focus is on the page itself, else the name, and whether a person sees what has it. */
const focusOnScreen = (page: Page) =>
  page.evaluate(() => {
    const focused = document.activeElement as HTMLElement;
    if (focused === document.body) return undefined;
    const { x, y, width, height } = focused.getBoundingClientRect();
    // The middle of the element is tested. Outside the window elementFromPoint gives null, and
    // under a cover it gives the cover, so isSeen is false in both cases; a hit on a child still
    // counts.
    const hit = document.elementFromPoint(x + width / 2, y + height / 2);
    return { name: focused.ariaLabel ?? focused.innerText, isSeen: Boolean(hit && focused.contains(hit)) };
  });

test('on a small screen, Tab leads to nothing that is out of view or covered', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 568 });
  // Presses Tab until the focus is back on the page itself, where the name is undefined, and
  // returns the names met on the way. That last undefined is in the list too.
  async function walk() {
    const names: (string | undefined)[] = [];
    do {
      await page.keyboard.press('Tab');
      // Polled, since scrolling into view can take time. Undefined passes, as it means that the
      // page itself has the focus.
      await expect.poll(async () => (await focusOnScreen(page))?.isSeen, names.at(-1)).not.toBe(false);
      names.push((await focusOnScreen(page))?.name);
    } while (names.at(-1));
    return names;
  }
  await openHome(page);
  expect(await walk()).toEqual(expect.arrayContaining(['Options strategy', 'Why did tech rise?', 'JOIN WAITLIST']));

  await page.goto('/chat');
  await expect(composer(page)).toBeVisible({ timeout: 30_000 });
  await ask(page, 'order');
  await expect(button(page, 'Like')).toBeVisible({ timeout: 15_000 });
  await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  expect(await walk()).toContain('Confirm Orders');
});

test('in a low window a dialog scrolls, and its buttons stay in reach', async ({ page, service }) => {
  // The whole button must be in view. Taking the last match picks the dialog's button where the
  // page behind has one of the same name, as with Disconnect.
  const inReach = (name: string) => expect(button(page, name).last()).toBeInViewport({ ratio: 1 });
  await page.setViewportSize({ width: 568, height: 320 });
  await service.reset({
    settings: { 'velta.privacy.policy.agree': null },
    brokers: { accounts: [{ account_id: 'webull:1' }] },
  });
  await page.goto('/chat');
  await expect(page.getByRole('heading', { name: 'User Privacy Policy' })).toBeVisible({ timeout: 30_000 });
  await expect(page.locator('iframe')).toBeInViewport({ ratio: 1 });
  // The buttons mustn't win their place by squeezing the policy to nothing.
  expect((await page.locator('iframe').boundingBox())!.height).toBeGreaterThan(60);
  for (const box of await page.getByRole('checkbox').all()) await box.click();
  await inReach('Agree and Continue');

  await page.goto('/broker-account?id=webull%3A1');
  await button(page, 'Disconnect').click({ timeout: 30_000 });
  await expect(page.getByRole('dialog', { name: 'Disconnect Webull?' })).toBeVisible();
  await inReach('Disconnect');
  await inReach('Cancel');

  await page.setViewportSize({ width: 320, height: 568 });
  await page.goto('/account');
  await button(page, 'Delete account').click({ timeout: 30_000 });
  await page.getByRole('dialog').getByRole('textbox').focus();
  await page.evaluate(() => (window.platformControls!.keyboardHeight = 300));
  // The window is 568 high and the keyboard takes 300, so 268 remain; less 46, the top of the
  // button has to be above 222. Polled because the layout moves after the height is set.
  await expect.poll(async () => (await button(page, 'Delete').boundingBox())!.y).toBeLessThan(568 - 300 - 46);

  await button(page, 'Cancel').click();
  await button(page, 'Edit').click();
  // This name is refused, which brings up the alert measured below.
  await page.getByRole('textbox').fill('!!');
  await page.evaluate(() => (window.platformControls!.keyboardHeight = 300));
  // The lower edge counts here: the alert must end above 268, where the keyboard begins.
  const errorEnd = async () => {
    const { y, height } = (await page.getByRole('alert').boundingBox())!;
    return y + height;
  };
  await expect.poll(errorEnd).toBeLessThan(568 - 300);
});
