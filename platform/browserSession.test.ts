import { loadBrowserSession } from './browserSession';

const mockBrowsers = jest.fn();
const mockOpen = jest.fn();
jest.mock('expo-web-browser', () => ({
  getCustomTabsSupportingBrowsersAsync: () => mockBrowsers(),
  openAuthSessionAsync: async (...session: unknown[]) => mockOpen(...session),
}));

test.each([
  ["the person's browser", { preferredBrowserPackage: 'own', defaultBrowserPackage: 'own' }, 'own'],
  ['one without tabs for other apps', { preferredBrowserPackage: null, defaultBrowserPackage: 'plain' }, 'plain'],
  ['whatever there is', undefined, undefined],
])('a page opens in %s', async (_name, browsers, browserPackage) => {
  mockBrowsers.mockImplementation(async () => browsers ?? Promise.reject(new Error('no activity')));
  await loadBrowserSession().openAuthSessionAsync('https://broker.example/', undefined, { createTask: false });
  expect(mockOpen).toHaveBeenLastCalledWith('https://broker.example/', undefined, {
    createTask: false,
    browserPackage,
  });
});
