import { consumeSettingsReturnHref, rememberSettingsReturnHref } from './settingsReturn';

test.each([
  ['/home', ['(tabs)', 'home'], '/(tabs)/home'],
  ['/chat/c 1', ['(tabs)', 'chat', '[chatId]'], '/(tabs)/chat/c 1'],
  ['/chat', ['(tabs)', 'chat'], '/(tabs)/chat'],
  ['/favorites', ['favorites'], '/(tabs)/home'],
])('settings opened on %s lead back there, once', (pathname, segments, href) => {
  rememberSettingsReturnHref(pathname, segments);
  expect([consumeSettingsReturnHref(), consumeSettingsReturnHref()]).toEqual([href, null]);
});
