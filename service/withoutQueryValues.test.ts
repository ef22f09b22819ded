import { reportedAddress, withoutQueryValues } from './withoutQueryValues';

test.each([
  ['https://a.example/chats/7', 'https://a.example/chats/7'],
  ['/a=b/search?q=my divorce&flag&cursor=YQ==', '/a=b/search?q=&flag&cursor='],
  ['velta://oauth#id_token=secret&state=1', 'velta://oauth#id_token=&state='],
])('%s is reported as %s', (address, reported) => {
  expect(reportedAddress(address)).toBe(reported);
});

test.each([
  ["GET /search?q=Ann's+will&page=2 failed", 'GET /search?q=&page= failed'],
  ['<a href="/search?flag&amp;q=will">again</a>', '<a href="/search?flag&amp;q=">again</a>'],
  ['Really? The code=401', 'Really? The code=401'],
])('the text %s becomes %s', (text, filtered) => {
  expect(withoutQueryValues(text)).toBe(filtered);
});

test('what holds no query stays the same object, even where it holds itself', () => {
  const report: Record<string, unknown> = { error: new Error('boom'), list: [1] };
  report.self = report;
  expect(withoutQueryValues(report)).toBe(report);
});
