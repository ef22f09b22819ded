import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { ask, composer, shown } from './steps';

const SETTINGS = 'GET /configuration/api/settings';
const USER_SETTINGS = 'GET /configuration/api/users/*/settings';
const UNSTABLE = 'The network is unstable, please check the network and try again.';
const DAY_MS = 24 * 60 * 60 * 1000;

async function switchNetwork(page: Page, isOnline: boolean) {
  await page.context().setOffline(!isOnline);
  await page.waitForFunction((expected) => navigator.onLine === expected, isOnline);
  // A browser without a window changes its state without saying so.
  await page.evaluate(`navigator.connection?.dispatchEvent(new Event('change'))`);
}

test('a refused call is explained in one sentence', async ({ page, service }) => {
  // Late enough for a message that does not come and go while the app still opens.
  await service.next({ match: SETTINGS, delayMs: 3000, status: 500, body: { code: 503 } });
  await page.goto('/home');
  await expect(page.getByText(UNSTABLE)).toBeVisible({
    timeout: 30_000,
  });
});

test('what could not be loaded is loaded when the network is back', async ({ page, service }) => {
  await service.next({ match: SETTINGS, delayMs: 2000, status: 500, body: { code: 503 } });
  await page.goto('/home');
  await expect(page.locator('textarea:visible')).toBeVisible({ timeout: 30_000 });
  await expect.poll(async () => (await service.received(SETTINGS)).length).toBe(1);
  await expect(page.getByText(UNSTABLE)).toBeVisible();
  for (const isOnline of [false, true]) await switchNetwork(page, isOnline);
  await expect.poll(async () => (await service.received(SETTINGS)).length).toBe(2);
});

test.describe('with the consent on the device', () => {
  test.use({ stored: { '@velta_native/privacy_policy_agree:42': 'true' } });

  test('Pro is there a moment after the network is', async ({ page, service }) => {
    const chats = [
      { chatId: 'c1', title: 'A chat', veltaMode: 'pro', messages: ['An old question', 'An old answer.'] },
    ];
    const flags = { 'velta.pro.visible': 'true', 'velta.pro.enabled': 'true' };
    await service.reset({ chats, settings: { 'velta.privacy.policy.agree': 'true', ...flags } });
    await service.next({ match: USER_SETTINGS, times: 0, drop: true });
    await page.goto('/chat/c1');
    await expect(shown(page, 'An old answer.')).toBeVisible({ timeout: 30_000 });
    const pro = page.getByRole('switch', { name: 'Toggle Velta Pro mode' });
    await expect(pro).toHaveCount(0);

    // What is not known refuses nothing, and the chat goes on as what it is.
    await service.next({ match: 'POST /bot/api/chats*', pieces: ['The next answer.'] });
    await ask(page, 'What next?');
    await expect(shown(page, 'The next answer.')).toBeVisible();
    expect(await service.received('POST /bot/api/chats/c1/*')).toMatchObject([{ body: { veltaMode: 'pro' } }]);

    await switchNetwork(page, false);
    await service.next({ match: USER_SETTINGS, times: 0 });
    await switchNetwork(page, true);
    await expect(pro).toBeChecked({ timeout: 2500 });
    await expect(composer(page)).toBeVisible();
  });
});

test.describe('with a token from last month', () => {
  test.use({
    stored: {
      'secure:velta_native_token_issued_at': String(Date.now() - 31 * DAY_MS),
      'secure:velta_native_device_id': 'this-device',
      'secure:velta_native_token_device': 'this-device',
    },
  });

  test('calls wait for the new one', async ({ page, service }) => {
    await service.next({ match: 'PUT /account/api/token', delayMs: 1000 });
    await page.goto('/home');
    await expect(page.locator('textarea:visible')).toBeVisible({ timeout: 30_000 });
    await expect.poll(async () => (await service.received('GET /bot/api/chats')).length).toBeGreaterThan(0);

    const [refresh, ...others] = await service.received('PUT /account/api/token');
    expect(others).toEqual([]);
    // The app's settings are asked for just before the refresh, and can arrive just after it.
    const later = (await service.received()).filter(
      ({ time, headers, method, path }) =>
        time > (refresh?.time ?? 0) && headers.signature && `${method} ${path}` !== SETTINGS,
    );
    expect(new Set(later.map(({ headers }) => headers.authorization))).toEqual(new Set(['Bearer token-42-2']));
    expect(Math.min(...later.map(({ time }) => time)) - (refresh?.time ?? 0)).toBeGreaterThanOrEqual(1000);
  });
});
