import { loadBrowserSession } from './browserSession';

const mockBrowsers = jest.fn();
const mockOpen = jest.fn();
jest.mock('expo-web-browser', () => ({
  getCustomTabsSupportingBrowsersAsync: () => mockBrowsers(),
  openAuthSessionAsync: async (...session: unknown[]) => mockOpen(...session),
}));

test.each([
  ["the person's browser", { preferredBrowserPackage: 'other', defaultBrowserPackage: 'own' }, 'own'],
  ['the best where none is chosen', { preferredBrowserPackage: 'best', defaultBrowserPackage: null }, 'best'],
  ['whatever there is', undefined, undefined],
])('a page opens in %s', async (_name, browsers, browserPackage) => {
  mockBrowsers.mockImplementation(async () => browsers ?? Promise.reject(new Error('no activity')));
  await loadBrowserSession().openAuthSessionAsync('https://broker.example/', undefined, { createTask: false });
  expect(mockOpen).toHaveBeenLastCalledWith('https://broker.example/', undefined, {
    createTask: false,
    browserPackage,
  });
});
