import type { Page } from '@playwright/test';

// Other screens can be mounted behind the one that shows: each of these looks at what is visible only.

export const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

export const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true }).first();

export const composer = (page: Page) => page.locator('textarea:visible');

export async function ask(page: Page, question: string) {
  await composer(page).fill(question);
  await button(page, 'Send').click();
}
