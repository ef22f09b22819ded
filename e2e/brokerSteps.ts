import type { Locator, Page } from '@playwright/test';

export const connect = (page: Page, broker: string) =>
  page.getByRole('group', { name: broker }).getByRole('button', { name: 'Connect' });

export async function brokerPage(page: Page, control: Locator) {
  const [popup] = await Promise.all([page.waitForEvent('popup'), control.click()]);
  await popup.getByRole('button', { name: 'Allow' }).waitFor();
  return popup;
}

// The page closes itself, perhaps before the click is confirmed.
export const decide = (popup: Page, name: string) =>
  Promise.all([
    popup.waitForEvent('close'),
    popup
      .getByRole('button', { name })
      .click()
      .catch(() => undefined),
  ]);

export const allow = async (page: Page, control: Locator) => decide(await brokerPage(page, control), 'Allow');
