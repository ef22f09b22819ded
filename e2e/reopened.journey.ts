import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { APPLE_ORDER, ask, button, QUESTION, questions, shown } from './steps';

const PROPOSAL = `Here it is: $card$placeOrder[${JSON.stringify([APPLE_ORDER])}]$/card$`;

async function lookAtHome(page: Page, chat: string) {
  await button(page, 'Home').click();
  await expect(page).toHaveURL(/\/home$/);
  await button(page, 'Menu').click();
  await button(page, chat).first().click();
  await expect(page).toHaveURL(/\/chat\//);
}

test('after an order and a failed question, "Regenerate" asks that question and none other', async ({
  page,
  service,
}) => {
  await page.goto('/home');
  await ask(page, 'Buy some Apple');
  await expect(button(page, 'Like')).toBeVisible({ timeout: 30_000 });
  await service.next({ match: QUESTION, pieces: [PROPOSAL] });
  await ask(page, 'Propose an order');
  await button(page, /^Confirm/).click();
  await expect(button(page, 'Like')).toHaveCount(3, { timeout: 20_000 });
  await service.next({ match: QUESTION, status: 500 });
  await ask(page, 'How is the market?');
  await expect(page.getByRole('alert')).toBeVisible();

  await lookAtHome(page, 'Buy some Apple');
  await expect(shown(page, 'How is the market?')).toBeVisible();
  const before = (await questions(service)).length;
  await page.getByRole('alert').getByRole('button', { name: 'Regenerate' }).click();
  await expect(button(page, 'Like')).toHaveCount(4, { timeout: 20_000 });
  expect((await questions(service)).slice(before)).toEqual(['How is the market?']);
});
