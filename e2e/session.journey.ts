import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { button, logOut, signIn } from './steps';

const emailField = (page: Page) => page.getByRole('textbox', { name: 'Your email' });

/** The app starts here, which takes its time on a busy machine. */
const start = async (page: Page, address: string, name: string) => {
  await page.goto(address);
  await expect(button(page, name)).toBeVisible({ timeout: 30_000 });
};

test('a session that ended elsewhere is explained, and the account is offered again', async ({ page, service }) => {
  await start(page, '/home', 'Menu');
  await button(page, 'Menu').click();
  await button(page, 'Market today').first().hover();
  await service.next({ match: 'GET /bot/api/chats', status: 401 });
  await page.mouse.wheel(0, -200);
  await expect(
    page.getByText('Your session has ended. You may have signed in on another device. Please log in again.'),
  ).toBeVisible();
  await button(page, 'Get Started').click();
  await expect(emailField(page)).toHaveValue('user@example.com');
});

test('a sign-out ends the session on the service and forgets the account', async ({ page, service }) => {
  const storedChat = 'chat-msg-cache:s1:42:c1';
  await start(page, '/me', 'Log Out');
  await page.evaluate((key) => localStorage.setItem(key, '{}'), storedChat);
  await logOut(page);
  await button(page, 'Get Started').click();
  await expect(emailField(page)).toHaveValue('');
  expect(await page.evaluate((key) => localStorage.getItem(key), storedChat)).toBeNull();
  expect(await service.received('DELETE /account/api/token')).toHaveLength(1);
  await start(page, '/home', 'Get Started');
});

test('another tab follows a sign-out and the next sign-in', async ({ page, context }) => {
  await start(page, '/me', 'Log Out');
  const otherTab = await context.newPage();
  await start(otherTab, '/me', 'Log Out');
  await logOut(page);
  await expect(button(otherTab, 'Get Started')).toBeVisible({ timeout: 30_000 });
  await signIn(page, 'pro@example.com');
  await expect(button(otherTab, 'Menu')).toBeVisible({ timeout: 30_000 });
  await start(otherTab, '/me', 'Log Out');
  await expect(button(otherTab, /pro@example\.com/)).toBeVisible();
});
