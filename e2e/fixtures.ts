import { join } from 'node:path';

import { expect, type Page, test as base } from '@playwright/test';

import { validateVeltaEvent } from '../analytics/schema';
import type { Rule as ServiceRule } from '../local-service/rules';
import { startLocalService } from '../local-service/server';

/** What the service is to answer to the next matching call, in place of its ordinary reply. */
export type Rule = Pick<ServiceRule, 'match'> & Partial<ServiceRule>;

export interface ReceivedCall {
  method: string;
  path: string;
  query: Record<string, string>;
  headers: Record<string, string>;
  body: any;
  time: number;
}

interface Report {
  /** Absent when the person is described, not what they do. */
  event?: string;
  properties: Record<string, unknown>;
}

export class Service {
  constructor(readonly url: string) {}

  /** Starts again with the service's own data, apart from the fields given. */
  reset = (data: Record<string, unknown> = {}) => this.post('/_local/reset', data);

  next = (...rules: Rule[]) =>
    rules.reduce<Promise<unknown>>(
      (before, rule) => before.then(() => this.post('/_local/next', rule)),
      Promise.resolve(),
    );

  /** Finishes a reply in a chat, and announces it. */
  reply = (chatId: string, message: string) => this.post('/_local/reply', { chatId, message });

  /** The calls received in this test whose method and path match, "*" standing for any rest. */
  async received(match = '*'): Promise<ReceivedCall[]> {
    const calls = (await (await fetch(`${this.url}/_local/requests`)).json()) as ReceivedCall[];
    return calls.filter(({ method, path }) =>
      match.endsWith('*') ? `${method} ${path}`.startsWith(match.slice(0, -1)) : `${method} ${path}` === match,
    );
  }

  /** Every analytics event that the app has sent in this test. */
  async reports(): Promise<Report[]> {
    return (await this.received('POST /sa')).flatMap(({ body }) => body.events);
  }

  /** The properties of the events of one name. */
  async reported(name: string) {
    return (await this.reports()).filter(({ event }) => event === name).map(({ properties }) => properties);
  }

  private async post(path: string, body: unknown) {
    const reply = await fetch(this.url + path, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
    if (!reply.ok) throw new Error(`${path}: ${reply.status} ${await reply.text()}`);
  }
}

const SMALL_FONT = require.resolve('@expo-google-fonts/geist/400Regular/Geist_400Regular.ttf');

/** What the secure store holds when somebody has signed in before. */
export const SESSION = {
  velta_native_token: 'token-42',
  velta_native_userId: '42',
  velta_native_identity: 'user@example.com',
};
const SIGNED_IN = Object.fromEntries(Object.entries(SESSION).map(([name, value]) => [`secure:${name}`, value]));

/** The app sends what it still has to report when the person leaves it. */
export async function leaveApp(page: Page) {
  const lastReport = page.waitForResponse(/\/sa\?/, { timeout: 1000 }).catch(() => undefined);
  await page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { configurable: true, get: () => 'hidden' });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  await lastReport;
}

interface Options {
  /** Whether the person has signed in before; true unless a test says otherwise. */
  signedIn: boolean;
  /** Further records in the browser's storage when the test begins. */
  stored: Record<string, string>;
}

/** Each worker has a local service of its own, and each journey finds it as new: in the browser and on the phone. */
export const testWithService = base.extend<{ service: Service }, { serviceUrl: string }>({
  serviceUrl: [
    async ({}, provide) => {
      const service = await startLocalService({ port: 0, filesDir: join(__dirname, '../dist/web') });
      await provide(service.url);
      await service.close();
    },
    { scope: 'worker' },
  ],
  service: [
    async ({ serviceUrl }, provide) => {
      const service = new Service(serviceUrl);
      await service.reset();
      await provide(service);
    },
    { auto: true },
  ],
});

export const test = testWithService.extend<Options & { noPageErrors: void; validReports: void }>({
  signedIn: [true, { option: true }],
  stored: [{}, { option: true }],
  baseURL: ({ serviceUrl }, provide) => provide(serviceUrl),
  storageState: async ({ serviceUrl, signedIn, stored }, provide) => {
    const records = { ...(signedIn ? SIGNED_IN : {}), ...stored };
    const localStorage = Object.entries(records).map(([name, value]) => ({ name, value }));
    await provide({ cookies: [], origins: [{ origin: serviceUrl, localStorage }] });
  },
  // The two Chinese faces weigh 6 MB, which each journey would load anew.
  context: async ({ context }, provide) => {
    await context.route(/NotoSerif[ST]C/, (route) => route.fulfill({ path: SMALL_FONT }));
    await provide(context);
  },
  noPageErrors: [
    async ({ page }, provide) => {
      const errors: string[] = [];
      page.on('pageerror', (error) => errors.push(error.stack ?? String(error)));
      await provide();
      expect(errors, 'uncaught errors of the page').toEqual([]);
    },
    { auto: true },
  ],
  validReports: [
    async ({ page, service }, provide, testInfo) => {
      await provide();
      if (page.isClosed() || testInfo.status !== testInfo.expectedStatus) return;
      await leaveApp(page);
      const issues = (await service.reports()).flatMap(({ event, properties }) =>
        event ? validateVeltaEvent(event, properties) : [],
      );
      expect(issues, 'analytics events that break their rules').toEqual([]);
    },
    { auto: true },
  ],
});

export { expect };
