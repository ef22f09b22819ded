import type { Page } from '@playwright/test';
import { build } from 'esbuild';

import { expectedSignature } from '../local-service/signature';
import { expect, test } from './fixtures';

type Offered = typeof import('../legacy-services/browser/webFetchTransport') &
  typeof import('../service/browserCookies');

declare const offered: Offered;
declare const signedHeaders: (method: string, url: string, body?: string) => Promise<Record<string, string>>;

/** A page of the website, which is no part of the app and uses the service package by itself. */
async function openWebPage(page: Page, address: string) {
  const { outputFiles } = await build({
    stdin: {
      contents: `export * from './legacy-services/browser/webFetchTransport'; export * from './service/browserCookies';`,
      resolveDir: process.cwd(),
    },
    bundle: true,
    write: false,
    globalName: 'offered',
    external: ['expo-*', 'react-native'],
  });
  await page.route(address, (route) => route.fulfill({ contentType: 'text/html', body: '' }));
  await page.goto(address);
  await page.addScriptTag({ content: outputFiles[0]!.text });
}

test('a web page reads an answer to its end, also over a line that is cut', async ({ page, service }) => {
  await page.exposeFunction('signedHeaders', (method: string, url: string, body = '') => {
    const headers = { authorization: 'Bearer token-42' };
    return { ...headers, signature: expectedSignature(method, url, headers, body) };
  });
  await openWebPage(page, `${service.url}/website`);

  const ask = () =>
    page.evaluate(async (chats) => {
      const request = async (message: string) => {
        const body = { message };
        const headers = await signedHeaders('POST', chats, JSON.stringify(body));
        return { url: chats, headers, body, connectTimeoutMs: 0, networkErrorMessage: '' };
      };
      const transport = offered.createWebFetchTransport({
        buildFirstRequest: request,
        buildSendRequest: (_, message) => request(message),
        async recoverChat(chatId) {
          const url = `${chats}/${chatId}`;
          const reply = await fetch(url, { headers: await signedHeaders('GET', url) });
          return (await reply.json()).data.blocks.at(-1);
        },
      });
      const heard = { text: '', end: '' };
      await transport.send(
        { message: 'Gold?', contextBlockIds: [] },
        {
          onMessage: ({ message, deltaMessage = '' }) => (heard.text = message || heard.text + deltaMessage),
          onComplete: () => (heard.end += 'complete'),
          onError: ({ message }) => (heard.end += message),
        },
      );
      return heard;
    }, `${service.url}/bot/api/chats`);

  for (const drop of [false, true]) {
    await service.next({ match: 'POST /bot/api/chats', pieces: ['Gold ', 'rose ', 'again ', 'today.'], drop });
    expect(await ask()).toEqual({ text: 'Gold rose again today.', end: 'complete' });
  }
  expect(await service.received('GET /bot/api/chats/*')).not.toEqual([]);
});

test("a sign-in on one of the site's pages is known on the others, and never travels in the clear", async ({
  page,
}) => {
  await openWebPage(page, 'https://www.site.localhost/');
  await page.evaluate(() => offered.setAuthInfo('42', 'token-42', 'US'));
  await openWebPage(page, 'https://help.site.localhost/');
  expect(await page.evaluate(() => offered.getAuthInfo())).toEqual({ userId: '42', token: 'token-42', region: 'US' });
  expect(await page.context().cookies()).toContainEqual(
    expect.objectContaining({ name: 'token', domain: '.site.localhost', secure: true, sameSite: 'Strict' }),
  );
  await page.evaluate(() => offered.clearAuthInfo());
  expect(await page.context().cookies()).toEqual([]);
});
