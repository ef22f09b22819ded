import type { Page } from '@playwright/test';

import { expect, type Service, test as base } from './fixtures';
import { button, logOut } from './steps';

// The errors of the page are what this journey is about.
const test = base.extend({ noPageErrors: ({}, provide) => provide() });

/** Turns the one build into one for staging with a crash-report address: its settings stand in it as JSON text. */
async function serveStagingBuild(page: Page, service: Service) {
  const settings = { appEnv: 'staging', crashReportUrl: `https://key@localhost:${new URL(service.url).port}/1` };
  await page.route('**/js/web/entry-*.js', async (route) => {
    let body = await (await route.fetch()).text();
    for (const [name, value] of Object.entries(settings)) {
      body = body.replace(new RegExp(String.raw`(\\?"${name}\\?":\\?")[^"\\]*`, 'g'), `$1${value}`);
    }
    await route.fulfill({ body, contentType: 'text/javascript' });
  });
}

async function pressBrokenButton(page: Page, name: string) {
  await button(page, name).evaluate((element, message) => {
    element.addEventListener('click', () => {
      throw new Error(message);
    });
  }, `${name} is broken`);
  await button(page, name).click();
}

async function reportOf(service: Service, name: string) {
  const find = async () =>
    (await service.received('POST /api/1/envelope/'))
      .flatMap(({ body }) => String(body).split('\n'))
      .find((item) => item.includes(`"value":"${name} is broken"`));
  await expect.poll(find).toBeDefined();
  return JSON.parse((await find())!);
}

test('a crash tells the build, and the user until the sign-out', async ({ page, service }) => {
  await serveStagingBuild(page, service);
  await page.goto('/');
  await page.waitForFunction(() => '__SENTRY__' in window);
  await pressBrokenButton(page, 'Menu');
  expect(await reportOf(service, 'Menu')).toMatchObject({
    release: expect.stringMatching(/^velta@\d+\.\d+\.\d+$/),
    environment: 'staging',
    tags: { client: 'derized_uzivar' },
    user: { id: '42' },
  });

  await button(page, 'Setting').last().click();
  await logOut(page);
  await pressBrokenButton(page, 'Get Started');
  expect((await reportOf(service, 'Get Started')).user?.id).toBeUndefined();
});
