import { expect, test } from './fixtures';

const SETTINGS = 'GET /configuration/api/settings';
const UNSTABLE = 'The network is unstable, please check the network and try again.';
const DAY_MS = 24 * 60 * 60 * 1000;

test('a refused call is explained in one sentence', async ({ page, service }) => {
  // Late enough for a message that does not come and go while the app still opens.
  await service.next({ match: SETTINGS, delayMs: 3000, status: 500, body: { code: 503 } });
  await page.goto('/home');
  await expect(page.getByText(UNSTABLE)).toBeVisible({
    timeout: 30_000,
  });
});

test('what could not be loaded is loaded when the network is back', async ({ page, service, context }) => {
  await service.next({ match: SETTINGS, delayMs: 2000, status: 500, body: { code: 503 } });
  await page.goto('/home');
  await expect(page.locator('textarea:visible')).toBeVisible({ timeout: 30_000 });
  await expect.poll(async () => (await service.received(SETTINGS)).length).toBe(1);
  await expect(page.getByText(UNSTABLE)).toBeVisible();
  for (const offline of [true, false]) {
    await context.setOffline(offline);
    await page.waitForFunction((isOffline) => navigator.onLine !== isOffline, offline);
    // A browser without a window changes its state without saying so.
    await page.evaluate(`navigator.connection?.dispatchEvent(new Event('change'))`);
  }
  await expect.poll(async () => (await service.received(SETTINGS)).length).toBe(2);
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
