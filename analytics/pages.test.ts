import { findPageDef, isRegisteredCta, type PagePlatform, resolvePageId, stripLocalePrefix } from './pages';

test.each<[PagePlatform, string, string | undefined, string?]>([
  ['app', '/(tabs)/home?drawer=1#top', 'app_home', '/(tabs)/home'],
  ['app', '/(auth)', 'app_onboarding'],
  ['app', '/(tabs)/chat/', 'app_chat_new', '/(tabs)/chat'],
  ['app', '/(tabs)/chat/[chatId]', 'app_chat_detail'],
  ['app', '/(tabs)/chat/a/b', undefined],
  ['app', '/', undefined],
  ['app', '', undefined],
  ['app', '/onboarding', undefined],
  ['web', '/', 'web_home'],
  ['web', '/zh-Hant', 'web_home', '/'],
  ['web', '/zh-Hans/stocks/AAPL/', 'web_stock_detail_aapl', '/stocks/AAPL'],
  ['web', '/EN/stocks', undefined],
  ['web', '/explore/predict/watchlist', 'web_predict_watchlist'],
  ['web', '/explore/predict/tsla', 'web_predict'],
])('%s path "%s" is page %s', (platform, path, pageId, pagePath = path) => {
  const page = resolvePageId(platform, path);
  expect(page?.page_id).toBe(pageId);
  if (page) expect(page.page_path).toBe(pagePath);
});

test('the address of a page holds its slug in lower case', () => {
  expect(resolvePageId('web', '/stocks/AAPL')?.canonical_url).toMatch(/^https:\/\/[^/]+\/stocks\/aapl$/);
  expect(resolvePageId('web', '/')?.canonical_url).toMatch(/^https:\/\/[^/]+$/);
  expect(resolvePageId('web', '/explore/chat')).not.toHaveProperty('canonical_url');
});

test('a locale is taken off only when it is one', () => {
  expect(stripLocalePrefix('/ko/stocks?x=1')).toBe('/stocks');
  expect(stripLocalePrefix('/korea/stocks/')).toBe('/korea/stocks');
});

test('pages are found by id, with a slug by what stands before it', () => {
  expect(findPageDef('web_markets_article_fed-cut')?.page_id).toBe('web_markets_article_{slug}');
  expect(findPageDef('web_markets_article_')).toBeUndefined();
  expect(findPageDef('my_accounts')?.page_type).toBe('list');
});

test.each([
  ['app_home', 'btn_promo_go', true],
  ['app_home', 'btn_logout', false],
  ['web_stock_detail_aapl', 'btn_should_i_buy', true],
  ['nowhere', 'btn_send', false],
  [undefined, 'btn_send', false],
])('on %s, %s is registered: %s', (pageId, button, registered) => {
  expect(isRegisteredCta(pageId, button)).toBe(registered);
});
