import type { Page } from '@playwright/test';

import { expect, type Service, test } from './fixtures';
import { ask, button, composer, shown } from './steps';

const REPORT = 'GET /bot/api/charts/reports/*';
const BACK_TEST = 'GET /bot/strategy/api/users/42/backTests/*';
const CHART = '$card$chart[r_5f3a9c1e7b2d4068a1c3e5f7]$/card$';

const tab = (page: Page, name: string) => page.getByRole('tab', { name }).filter({ visible: true });
const drawing = (page: Page, name: string) => page.getByRole('img', { name }).filter({ visible: true });

async function getAnswer(page: Page, service: Service, answer: string) {
  await page.goto('/chat');
  await expect(composer(page)).toBeVisible({ timeout: 30_000 });
  await service.next({ match: 'POST /bot/api/chats*', pieces: [answer] });
  await ask(page, 'Show me');
}

/** Counts the fetched scripts that hold the chart library, which is known by an attribute that it sets. */
function watchLibrary(page: Page) {
  const scripts: Promise<string>[] = [];
  page.on('response', (reply) => void (reply.url().endsWith('.js') && scripts.push(reply.text())));
  return async () => (await Promise.all(scripts)).filter((script) => script.includes('_echarts_instance_')).length;
}

test('a chart comes when its report is ready, and keeps its tab through the full screen', async ({ page, service }) => {
  const libraries = watchLibrary(page);
  await service.next({ match: REPORT, status: 503, delayMs: 500, body: { code: 503 } });
  await getAnswer(page, service, CHART);
  await expect(shown(page, 'Generating chart…')).toBeVisible();
  expect(await libraries()).toBe(0);

  await expect(drawing(page, 'Revenue')).toContainText('$400B');
  await drawing(page, 'Revenue').click();
  await expect(shown(page, '$383B')).toBeVisible();
  // As with a finger, the pointer does not leave the chart.
  await shown(page, 'Fiscal years end in September').dispatchEvent('mousedown');
  await expect(shown(page, '$383B')).toBeHidden();
  await shown(page, 'Fiscal years end in September').dispatchEvent('mouseup');

  await tab(page, 'Margins').click();
  await button(page, 'Expand chart').click();
  const sheet = page.getByRole('dialog', { name: 'Margins' });
  await expect(sheet.getByRole('img', { name: 'Margins' })).toContainText('40%');
  await button(page, 'Close').click();
  await expect(sheet).toBeHidden();
  await expect(tab(page, 'Margins')).toHaveAttribute('aria-selected', 'true');

  const address = page.url();
  await button(page, 'Expand chart').click();
  await sheet.getByRole('tab', { name: 'Revenue' }).click();
  await expect(page.getByRole('dialog', { name: 'Revenue' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(tab(page, 'Revenue')).toHaveAttribute('aria-selected', 'true');
  expect([page.url(), await libraries(), (await service.received(REPORT)).length]).toEqual([address, 1, 2]);
});

test('a chart that fails can be tried again, and what the service wrote in it stays text', async ({
  page,
  service,
}) => {
  const option = {
    tooltip: { renderMode: 'html', formatter: '<b id="markup">{b}</b><br/>{c}%' },
    xAxis: { type: 'category', data: ['10Y'] },
    yAxis: {},
    series: [{ type: 'bar', data: [4.1] }],
  };
  const report = { artifactType: 'custom_chart', view: { title: 'Yield', option } };
  await service.next({ match: REPORT, body: { code: 500 } }, { match: REPORT, body: { code: 200, data: report } });
  await getAnswer(page, service, CHART);
  await expect(shown(page, "Couldn't load this chart")).toBeVisible();

  await button(page, 'Retry').click();
  await expect(drawing(page, 'Yield')).toContainText('10Y');
  await drawing(page, 'Yield').click();
  await expect(page.getByText('4.1%', { exact: true })).toBeVisible();
  await expect(page.locator('#markup')).toHaveCount(0);
});

test('a portfolio shows its back-test, and never one under another timeframe', async ({ page, service }) => {
  const portfolioDetails = [
    { symbol: 'AAPL', percentage: 0.6 },
    { symbol: 'MSFT', percentage: 0.4 },
  ];
  const portfolio = { title: 'Calm growth', description: 'Two large companies', portfolioDetails };
  await getAnswer(page, service, `$card$aiPortfolio[${JSON.stringify(portfolio)}]$/card$`);
  await expect(shown(page, 'Backtest Return')).toBeVisible();
  await expect(button(page, 'Apple 60% AAPL Portfolio%')).toBeVisible();
  await expect(shown(page, '+12.34%')).toBeVisible({ timeout: 15_000 });

  // The service has not computed the new timeframe yet.
  await service.next({ match: BACK_TEST, times: 2, body: { code: 200, data: null } });
  await button(page, /^1Y/).click();
  await page.getByRole('radio', { name: '3M' }).click();
  await expect(button(page, /^3M/)).toBeVisible();
  expect(await page.getByText('+12.34%').count()).toBe(0);
  await expect(page.getByTestId('back-test-placeholder')).toBeVisible();
  await expect(shown(page, '+4.21%')).toBeVisible();
});
