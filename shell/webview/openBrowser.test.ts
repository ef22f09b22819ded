import { openBrowser } from './openBrowser';

const mockOpened = jest.fn();
jest.mock('expo-router', () => ({ router: { push: ({ params }: { params: object }) => mockOpened(params) } }));
jest.mock('expo-linking', () => ({ openURL: async (address: string) => mockOpened(address) }));

test('the app shows web pages itself, and leaves documents that it cannot show to the system', () => {
  const report = 'https://a.com/Q3%20report.PDF?page=2';
  const pages = ['https://a.com/pdf', 'https://a.com/read?file=a.pdf', 'http://a.com/a.pdf'];
  [report, ...pages].forEach(openBrowser);
  expect(mockOpened.mock.calls.flat()).toEqual([report, ...pages.map((page) => ({ url: encodeURIComponent(page) }))]);
});
