import { clientDeepLinks as links, openOrderDetail } from './deepLinks';

test.each([
  [links.ferrixOmnibus({}), 'option_ferrix'],
  [links.ferrixOmnibus({ tab: 0, symbol: 'A B', extra: '&x=1' }), 'option_ferrix&tab=0&symbol=A B&x=1'],
  [links.webview('https://a.test/b c'), 'webview&forceLogin=1&title= &url=https%3A%2F%2Fa.test%2Fb%20c'],
  [links.webview('u', ''), 'webview&forceLogin=1&title=&url=u'],
  [links.webview('u', null), 'webview&forceLogin=1&url=u'],
  [
    links.aiPortfolio({ filter: 'ALL', sort: 'S', asc: false, isInApp: true }),
    'aiPortfolio&filter=ALL&sort=S&asc=false&source=h5_in_app',
  ],
  [links.orderDetail({ id: '1234567890123456789' }), 'orderDetail&orderId=1234567890123456789'],
])('writes %s', (link, page) => {
  expect(link).toBe(`quintara://client/deeplink?target=${page}`);
});

test('away from a phone an order leads to the download, but not inside the brokerage app', () => {
  const onDownloadFallback = jest.fn();
  openOrderDetail({ id: '1', isInApp: true, onDownloadFallback });
  expect(onDownloadFallback).not.toHaveBeenCalled();
  openOrderDetail({ id: '1', isInApp: false, onDownloadFallback });
  expect(onDownloadFallback).toHaveBeenCalledTimes(1);
});
