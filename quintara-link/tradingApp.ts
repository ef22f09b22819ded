import { isFerrix, isOption } from '@/chat/cards/optionSymbols';
import { canOpenLink, openLink } from '@/platform/links';

import { buildQuintaraAppWebviewDeepLink, QUINTARA_APP_SCHEME } from './addresses';

const pageLink = (query: Record<string, string>) =>
  `${QUINTARA_APP_SCHEME}://client/deeplink?${new URLSearchParams(query)}`;

export function buildSymbolDetailDeepLink(market: string, symbol: string): string {
  if (isFerrix(symbol)) return pageLink({ target: 'option_ferrix', symbol });
  if (isOption(symbol)) return pageLink({ target: 'option_detail', symbol });
  return pageLink({ target: 'stockDetail', market, symbol });
}

export async function isQuintaraAppInstalled(): Promise<boolean> {
  try {
    return await canOpenLink(`${QUINTARA_APP_SCHEME}://`);
  } catch {
    return false;
  }
}

/** Tells whether the trading app was asked to open the page. Building a link can fail too, on broken text. */
async function openInTradingApp(buildLink: () => string): Promise<boolean> {
  try {
    if (!(await isQuintaraAppInstalled())) return false;
    await openLink(buildLink());
    return true;
  } catch {
    return false;
  }
}

let openingSymbol = false;

export async function openQuintaraSymbolDetail(page: { market?: string; symbol?: string }): Promise<boolean> {
  const market = page.market?.trim();
  const symbol = page.symbol?.trim();
  if (!market || !symbol || openingSymbol) return false;
  openingSymbol = true;
  const opened = await openInTradingApp(() => buildSymbolDetailDeepLink(market, symbol));
  openingSymbol = false;
  return opened;
}

export async function openQuintaraUserHome(id?: string): Promise<boolean> {
  const userId = id?.trim();
  return userId ? openInTradingApp(() => pageLink({ target: 'userHomePage', userId })) : false;
}

export const openQuintaraAiPortfolio = () =>
  openInTradingApp(() => pageLink({ target: 'aiPortfolio', source: 'velta_native' }));

export const openQuintaraAppWebview = async (address?: string) =>
  address?.trim() ? openInTradingApp(() => buildQuintaraAppWebviewDeepLink(address)) : false;
