import type { Page } from '@playwright/test';

import { startHotCards } from '../local-service/areas/home/hotCards';
import { watchDrawings } from './drawings';
import { expect, leaveApp, type Service, test } from './fixtures';
import { button, composer, drag, openHome, pullFeed, shown, swipeByFinger } from './steps';

const HOT_CARDS = 'GET /bot/api/hot-card/recommendations';
const ANALYZE = 'Analyze Trade Strategy';
const [CHIPS, OIL, CRYPTO, CARS, DOLLAR] = ['Cloud', 'Crude', 'Record', 'Tesla', 'The dollar'];
const ON_CARD = { x: 195, y: 340 };
const LEFT = -120;
const RIGHT = 120;

const mounted = (page: Page) => page.getByTestId('hot-card');
const front = (page: Page) => mounted(page).and(page.locator(':not([aria-hidden="true"])'));

/** The service's own cards from now on, with changes to some of them by their index. */
function serveCards(service: Service, changes: Record<number, object>) {
  const cards = startHotCards({ host: new URL(service.url).host }).map((card, at) => ({ ...card, ...changes[at] }));
  return service.next({ match: HOT_CARDS, body: { code: 200, data: cards } });
}

/** Waits until the card leads, lies straight, and no other one is still flying. */
async function expectLeading(page: Page, headline: string) {
  await expect(front(page)).toContainText(headline);
  await expect(front(page)).toHaveCSS('transform', 'matrix(1, 0, 0, 1, 0, 0)');
  const highest = () =>
    mounted(page).evaluateAll((cards) => Math.max(...cards.map((card) => Number(getComputedStyle(card).zIndex))));
  await expect.poll(highest).toBe(8);
  await expect(front(page)).toHaveCSS('z-index', '8');
}

async function openDeck(page: Page, headline = CHIPS) {
  await openHome(page);
  await expectLeading(page, headline);
  await expect(page.getByTestId('hot-trades-entrance')).toHaveCSS('opacity', '1');
}

async function swipeTo(page: Page, by: number, headline: string) {
  await drag(page, ON_CARD, { x: by });
  await expectLeading(page, headline);
}

test('a short drag springs back, a long one turns the deck, and no card is drawn again', async ({ page, service }) => {
  const drawn = await watchDrawings(page, ['section', 'hotCard']);
  await openDeck(page);
  await expect(shown(page, 'Hot Trades')).toBeVisible();
  await page.waitForLoadState('networkidle');
  await drawn();

  await drag(page, ON_CARD, { x: -55 }, { restMs: 200 });
  await expectLeading(page, CHIPS);
  await swipeTo(page, LEFT, OIL);
  await swipeTo(page, RIGHT, CHIPS);
  await swipeTo(page, RIGHT, DOLLAR);
  expect(await drawn()).toEqual({});

  await leaveApp(page);
  expect(await service.reported('velta_hotcard_swipe')).toMatchObject([
    { from_card_id: 'f1', to_card_id: 'f2', direction: 'left', swipe_index: 1 },
    { from_card_id: 'f2', to_card_id: 'f1', direction: 'right', swipe_index: 2 },
    { from_card_id: 'f1', to_card_id: 'f6', direction: 'right', swipe_index: 3 },
  ]);
  expect(await service.reported('hot_card_impression')).toMatchObject([
    { card_id: 'f1', tag: 'TECH', symbol: 'NVDA', card_position: 1 },
    { card_id: 'f2' },
    { card_id: 'f6', card_position: 6 },
  ]);
});

test('the button asks about the card in front, and so does its text unless the keyboard is open', async ({
  page,
  service,
}) => {
  const [text, analyze] = [front(page).getByRole('button').first(), button(page, ANALYZE)];
  const openKeyboard = async () => {
    await composer(page).focus();
    await page.evaluate(() => (window.platformControls!.keyboardHeight = 100));
  };
  await openDeck(page);
  await openKeyboard();
  await analyze.click();
  await expect(page).toHaveURL(/\/chat\/[0-9a-f]{24}$/);
  await expect(shown(page, /^Give me a full breakdown of this trading hotspot: Data-center .* \(Q4\)/)).toBeVisible();

  await button(page, 'Home').click();
  await swipeTo(page, LEFT, OIL);
  await openKeyboard();
  await text.click();
  await expect.poll(() => page.evaluate(() => window.platformControls!.keyboardHeight)).toBe(0);
  await text.click();
  await expect(page).toHaveURL(/\/chat\/[0-9a-f]{24}$/);
  await expect(shown(page, /^Give me a full breakdown of this trading hotspot: Producers/)).toBeVisible();

  await leaveApp(page);
  expect(await service.reported('hot_card_click')).toMatchObject([{ card_id: 'f2', action: 'card_body' }]);
  expect(await service.reported('velta_hotcard_ask_click')).toMatchObject([{ card_id: 'f1' }, { symbol: 'XOM' }]);
});

test('a refresh changes the leading card in its place; only another list begins again', async ({ page, service }) => {
  const drawn = await watchDrawings(page, ['hotCard']);
  await openDeck(page);
  await swipeTo(page, LEFT, OIL);
  const entrance = page.getByTestId('hot-trades-entrance');
  await entrance.evaluate((view) =>
    new MutationObserver(() => (view.dataset.played = 'again')).observe(view, { attributeFilter: ['style'] }),
  );

  const tags = [{ tagId: 'XOM', name: 'Exxon Mobil', changePercent: -12.34 }];
  await serveCards(service, { 1: { title_interactive: 'Oil turns around', tags } });
  await pullFeed(page);
  await expectLeading(page, 'Oil turns around');
  await expect(front(page)).toContainText('XOM-12.3%');
  await expect(page.getByLabel('Refreshing')).toBeHidden();
  await expect(entrance).not.toHaveAttribute('data-played');
  expect(await drawn()).toHaveProperty('hotCard');

  await serveCards(service, { 2: { newsId: ' ' } });
  await pullFeed(page);
  await expectLeading(page, CHIPS);
  await expect(entrance).toHaveAttribute('data-played');
  await expect(mounted(page)).toHaveCount(5);
  for (const headline of [OIL, CRYPTO, CARS, DOLLAR, CHIPS]) await swipeTo(page, LEFT, headline);
});

test('the glow shows the stance that the service holds', async ({ page, service }) => {
  await serveCards(service, { 0: { action: 'agree' } });
  await openDeck(page);
  const glow = front(page).getByTestId('hot-card-glow');
  const centre = glow.locator('stop').first();
  await expect(glow).toHaveCSS('opacity', '1');
  await expect(glow).toHaveCSS('left', '-56px');
  await expect(centre).toHaveCSS('stop-color', 'rgb(29, 185, 106)');

  await serveCards(service, { 0: { action: 'disagree' } });
  await pullFeed(page);
  await expect(glow).toHaveCSS('left', '18px');
  await expect(centre).toHaveCSS('stop-color', 'rgb(224, 53, 53)');

  await expect(page.getByLabel('Refreshing')).toBeHidden();
  await pullFeed(page);
  await expect(glow).toHaveCount(0);
});

test('a finger turns the deck sideways, and scrolls the feed upwards', async ({ page }) => {
  await openDeck(page);
  const scrolled = () => page.getByTestId('home-feed').evaluate((feed) => feed.scrollTop);
  await swipeByFinger(page, ON_CARD, { x: -150, y: -20 });
  await expectLeading(page, OIL);
  expect(await scrolled()).toBe(0);

  await swipeByFinger(page, { x: 195, y: 460 }, { y: -200 });
  await expect.poll(scrolled).toBeGreaterThan(150);
  await expectLeading(page, OIL);
});

test('after a failure the skeleton stays; of fifty cards at most nine are mounted', async ({ page, service }) => {
  await service.next({ match: HOT_CARDS, status: 500, body: {}, times: 0 });
  await Promise.all([page.waitForResponse(/hot-card\/recommendations/), openHome(page)]);
  await expect(page.getByTestId('hot-trades-skeleton')).toBeVisible();

  const data = Array.from({ length: 50 }, (_, at) => ({
    feed_id: `f${at}`,
    newsId: `n${at}`,
    title_interactive: `News ${at}.`,
  }));
  await service.reset();
  await service.next({ match: HOT_CARDS, body: { code: 200, data }, times: 0 });
  await pullFeed(page);
  await expectLeading(page, 'News 0.');
  for (const [by, next] of [
    [LEFT, 1],
    [LEFT, 2],
    [LEFT, 3],
    [RIGHT, 2],
  ] as const) {
    await swipeTo(page, by, `News ${next}.`);
    expect(await mounted(page).count()).toBeLessThanOrEqual(9);
  }
});
