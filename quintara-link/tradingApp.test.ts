import { canOpenURL, openURL } from 'expo-linking';

import {
  openQuintaraAiPortfolio,
  openQuintaraAppWebview,
  openQuintaraSymbolDetail,
  openQuintaraUserHome,
} from './tradingApp';

jest.mock('expo-linking', () => ({ canOpenURL: jest.fn(), openURL: jest.fn() }));

const openSymbol = (symbol: string) => openQuintaraSymbolDetail({ market: ' US ', symbol });
const OPTION = 'AAPL  260116C00000000190000';

beforeEach(() => {
  jest.mocked(canOpenURL).mockResolvedValue(true);
  jest.mocked(openURL).mockReset();
});

test.each([
  ['stockDetail&market=US&symbol=AAPL', () => openSymbol('AAPL ')],
  ['option_detail&symbol=AAPL++260116C00000000190000', () => openSymbol(OPTION)],
  ['option_ferrix&symbol=AAPL++260116C00000000190000%7COS', () => openSymbol(`${OPTION}|OS`)],
  ['userHomePage&userId=7', () => openQuintaraUserHome(' 7 ')],
  ['aiPortfolio&source=velta_native', openQuintaraAiPortfolio],
  ['webview&forceLogin=1&title= &url=https%3A%2F%2Fa.b%2F%3Fc%20d', () => openQuintaraAppWebview('https://a.b/?c d')],
])('opens %s, and says no when that fails', async (query, open) => {
  jest.mocked(canOpenURL).mockResolvedValueOnce(false).mockRejectedValueOnce(new Error('not listed'));
  jest.mocked(openURL).mockRejectedValueOnce(new Error('refused'));
  expect([await open(), await open(), await open(), await open()]).toEqual([false, false, false, true]);
  expect(openURL).toHaveBeenLastCalledWith(`quintara://client/deeplink?target=${query}`);
});

test('an empty symbol, and a second one while the first opens, open nothing', async () => {
  expect(await Promise.all([openSymbol(' '), openSymbol('AAPL'), openSymbol('TSLA')])).toEqual([false, true, false]);
  expect(openURL).toHaveBeenCalledTimes(1);
});
