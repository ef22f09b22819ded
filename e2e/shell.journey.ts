import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { ask, attach, button, shown, signIn, textFile } from './steps';

const welcome = (page: Page) => page.getByRole('button', { name: 'Get Started' });

async function expectHome(page: Page) {
  await expect(page).toHaveURL(/\/home$/);
  // The drawer bears the name too; the header's title comes after it.
  await expect(page.getByRole('heading', { name: 'Velta AI' }).last()).toBeVisible();
}

/** How a web address arrives in the browser's route: encoded by the app, and again by the address that holds it. */
const browserRoute = (address: string) => `/browser?url=${encodeURIComponent(encodeURIComponent(address))}`;

test.describe('signed out', () => {
  test.use({ signedIn: false });

  test('the first start leads to the welcome screen, without a signed-in call', async ({ page, service }) => {
    await page.goto('/');
    await expect(welcome(page)).toBeVisible();
    const calls = await service.received();
    expect(calls.filter(({ headers }) => headers.authorization)).toEqual([]);
  });

  test('a font that cannot be loaded does not keep the app closed', async ({ page }) => {
    await page.route(/Geist_600SemiBold\.[^/]*ttf/, (route) => route.abort());
    await page.goto('/');
    await expect(welcome(page)).toBeVisible();
  });

  test.describe('with signs of an earlier sign-in', () => {
    test.use({ stored: { velta_native_had_auth: '1' } });

    test('the start waits for a minute, not for ever', async ({ page }) => {
      await page.clock.install();
      await page.goto('/');
      await expect(page.getByRole('progressbar').first()).toBeVisible();
      await page.clock.runFor(50_000);
      await expect(welcome(page)).toBeHidden();
      await page.clock.runFor(20_000);
      await expect(welcome(page)).toBeVisible();
    });
  });
});

test('the next starts lead home', async ({ page }) => {
  await page.goto('/');
  await expectHome(page);
  await page.reload();
  await expectHome(page);
  await page.goto('/oauth/quintara/callback?status=cancelled');
  await expectHome(page);
});

test.describe('a chat waits for the privacy consent', () => {
  test.beforeEach(async ({ page, service }) => {
    await service.reset({ settings: { 'velta.privacy.policy.agree': null } });
    await page.goto('/chat');
    await expect(page.getByRole('heading', { name: 'User Privacy Policy' })).toBeVisible();
  });

  test('which is given once', async ({ page, service }) => {
    const agree = page.getByRole('button', { name: 'Agree and Continue' });
    await expect(agree).toBeDisabled();
    await page.getByRole('checkbox', { name: 'I have fully read and agree to the User Privacy Policy' }).click();
    await expect(agree).toBeDisabled();
    await page.getByRole('checkbox', { name: /third-party AI providers/ }).click();
    await agree.click();
    await expect(agree).toBeHidden();
    const saved = await service.received('POST /configuration/api/users/42/settings');
    expect(saved.map(({ body }) => body)).toEqual([{ key: 'velta.privacy.policy.agree', value: 'true' }]);
  });

  test('and leads home without it', async ({ page }) => {
    await page.getByTestId('consent-backdrop').click({ position: { x: 100, y: 40 } });
    await expectHome(page);
  });
});

test('the browser refuses an address without encryption', async ({ page }) => {
  await page.goto(browserRoute('http://news.example/a?b=1'));
  await expect(page.getByText('Insecure link')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Open in browser' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Retry' })).toBeHidden();
});

test('the browser opens exactly the address that it was given', async ({ page, service }) => {
  const { port } = new URL(service.url);
  const address = `//site.localhost:${port}/policy/terms?q=a%2Bb%25`;
  await page.goto(browserRoute(`https:${address}`));
  await expect(page.frameLocator(`iframe[src="http:${address}"]`).getByRole('heading')).toHaveText('Terms of Service');
  await page.getByRole('button', { name: '关闭' }).click();
  await expectHome(page);
});

test('another device in the network gets the outside pages, and its attachments arrive', async ({ page, service }) => {
  await page.route(/^https?:\/\/[\w.]*localhost/, (route) => route.abort());
  const { port } = new URL(service.url);
  const address = `http://127.0.0.1:${port}`;
  await page.goto(address);
  await signIn(page, 'user@example.com');
  await attach(page, 'File', textFile('notes.txt'));
  await ask(page, 'Read this');
  await button(page, '预览 notes.txt').click();
  await expect(shown(page, 'Revenue rose.')).toBeVisible();

  await page.goto(address + browserRoute(`https://site.localhost:${port}/policy/terms`));
  await expect(page.frameLocator('iframe').getByRole('heading')).toHaveText('Terms of Service');
});
