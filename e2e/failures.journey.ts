import type { Page } from '@playwright/test';

import { expect, leaveApp, test } from './fixtures';
import { ask, button, composer, logOut, shown } from './steps';

const CHATS = 'GET /bot/api/chats';

async function open(page: Page, path: string) {
  await page.goto(path);
  await expect(composer(page)).toBeVisible({ timeout: 30_000 });
}

async function askForCode(page: Page, email: string) {
  await page.getByRole('textbox', { name: 'Your email' }).fill(email);
  await button(page, 'Continue').click();
}

const enterCode = (page: Page) => page.getByRole('textbox', { name: 'Enter verification code' }).fill('123456');

test('after a start without the service, the chats come when the drawer opens', async ({ page, service }) => {
  await service.next({ match: '*', drop: true, times: 0 });
  await open(page, '/home');
  await expect(shown(page, /^Request failed$/)).toBeAttached();
  await expect(page.getByText('No messages yet')).toHaveCount(0);

  await service.reset();
  await button(page, 'Menu').click();
  await expect(button(page, 'Gold this week')).toBeInViewport();
  expect(await service.received(CHATS)).toHaveLength(1);
});

test('a sign-out does not wait for a call that hangs, nor end the next session', async ({ page, service }) => {
  let giveUp = async () => {};
  await page.route('**/account/api/token', (route, request) => {
    if (request.method() !== 'DELETE') return route.continue();
    giveUp = () => route.abort();
  });
  await open(page, '/home');
  await button(page, 'Menu').click();
  await button(page, 'Setting').click();
  await logOut(page);
  await expect(button(page, 'Get Started')).toBeVisible({ timeout: 4000 });

  await button(page, 'Get Started').click();
  await askForCode(page, 'other@example.com');
  await enterCode(page);
  await expect(page).toHaveURL(/\/(home|onboarding)$/);
  await Promise.all([page.waitForEvent('requestfailed'), giveUp()]);
  await leaveApp(page);
  await expect(page).toHaveURL(/\/(home|onboarding)$/);
  expect(await page.evaluate(() => localStorage.getItem('secure:velta_native_token'))).toBeTruthy();
  expect(await service.reported('auth_gate_view')).toEqual([]);
});

test('"Send" asks for the consent when the settings do not come', async ({ page, service }) => {
  await service.next({ match: 'GET /configuration/api/users/42/settings', delayMs: 30_000, times: 0 });
  await open(page, '/home');
  await ask(page, 'Hello');
  await expect(button(page, 'Agree and Continue')).toBeVisible({ timeout: 7000 });
});

test('a screen that cannot be drawn leaves a way home, and so do unknown addresses', async ({ page }) => {
  await open(page, '/home');
  await page.waitForLoadState('networkidle');
  await page.route('**/*.js', (route) => route.abort());
  await button(page, 'Menu').click();
  await button(page, 'Setting').click();
  await expect(page.getByTestId('app-error')).toContainText('Something went wrong.');
  await page.unroute('**/*.js');
  await button(page, 'Back to home').click();
  await expect(composer(page)).toBeVisible();
  await expect(page).toHaveURL(/\/home$/);

  for (const path of ['/no/such/page', '/_sitemap']) {
    await open(page, path);
    await expect(page).toHaveURL(/\/home$/);
  }
});

test.describe('signed out', () => {
  test.use({ signedIn: false });

  test("the sign-in shows none of the platform's own errors", async ({ page, service }) => {
    await page.goto('/');
    await button(page, 'Get Started').click();
    await page.route('**/doRisk*', (route) => route.abort(), { times: 1 });
    await askForCode(page, 'user@example.com');
    await expect(shown(page, 'Network error. Please try again.')).toBeVisible();

    await button(page, 'Continue').click();
    await expect.poll(() => service.received('POST /verification/*')).toHaveLength(1);
    await page.evaluate(() => {
      Storage.prototype.setItem = () => {
        throw new Error('database or disk is full');
      };
    });
    await enterCode(page);
    await expect(shown(page, 'Login failed')).toBeVisible();
  });
});
