/*
 * Takes a user to a screen of the brokerage app or, failing that, to a web page. The exported
 * jumps each build an app link and a web path and leave the choice to `jump`. Inside the app it
 * follows the link at once; where the download flow does not apply it calls `withoutApp`;
 * otherwise `tryApp` follows the link and falls back to the web page after a wait.
 */
import { clientDeepLinks, shouldUseDeepLinkDownloadFlow } from '@/chat/cards/deepLinks';
import { isFerrix, isOption } from '@/chat/cards/optionSymbols';

import { makerPageUrl } from './makerAddresses';

export const DeepLinkConstants = {
  DEEP_LINK: 'deepLink',
  DEEP_LINK_PREFIX: 'quintara://client/deeplink',
  DEV_DEEP_LINK_PREFIX: 'vorezirevid://client/deeplink',
  TARGET_PARAM: 'target',
  DEPOSIT: 'deposit',
} as const;

const APP_OPENS_WITHIN_MS = 2000;

function goTo(address: string) {
  if (globalThis.window?.location) window.location.href = address;
}

const openTab = (address: string) => void globalThis.window?.open?.(address, '_blank');

/** A browser does not tell whether an app has taken a link; a page that stays in view shows that none has. */
function tryApp(link: string, otherwise: () => void) {
  // The callback may name `forget` before its declaration because it runs only after both
  // constants are set.
  const timer = setTimeout(() => {
    document.removeEventListener('visibilitychange', forget);
    otherwise();
  }, APP_OPENS_WITHIN_MS);
  const forget = () => clearTimeout(timer);
  // Listening starts before the link is followed, so that a page hidden at once still stops the
  // timer.
  document.addEventListener('visibilitychange', forget, { once: true });
  goTo(link);
}

interface Jump {
  link: string;
  webPath: string;
  /** The page runs inside the brokerage app. */
  isInApp?: boolean;
  onAppMissing?: () => void;
  /** What a browser does that cannot try the app; as a rule it opens the web page. */
  withoutApp?: (webAddress: string) => void;
}

function jump({ link, webPath, isInApp, onAppMissing, withoutApp = openTab }: Jump) {
  const webAddress = makerPageUrl(webPath);
  if (isInApp) goTo(link);
  else if (!shouldUseDeepLinkDownloadFlow()) withoutApp(webAddress);
  else {
    tryApp(link, () => {
      onAppMissing?.();
      goTo(webAddress);
    });
  }
}

interface SymbolJump {
  market: string;
  symbol: string;
  isInApp?: boolean;
  fallback?: () => void;
}

export function jumpToSymbolDetail({ market, symbol, isInApp, fallback }: SymbolJump) {
  if (isFerrix(symbol)) {
    const link = clientDeepLinks.ferrixOmnibus({ symbol });
    // Without the app only `fallback` runs and no tab opens. On a phone whose app does not answer,
    // `fallback` runs first and the web page follows.
    jump({ link, webPath: `/stock/${symbol}`, isInApp, onAppMissing: fallback, withoutApp: () => fallback?.() });
  } else if (isOption(symbol)) {
    jump({ link: clientDeepLinks.optionDetail(symbol), webPath: `/option/${symbol}`, isInApp, onAppMissing: fallback });
  } else {
    // `fallback` is not handed on here, so for a plain stock it does not run.
    jump({ link: clientDeepLinks.stockDetail(market, symbol), webPath: `/stock/${symbol}`, isInApp });
  }
}

export const jumpToAiPortfolio = (isInApp?: boolean) =>
  jump({ link: clientDeepLinks.aiPortfolio({ isInApp }), webPath: '/ai/portfolio', isInApp });

export const jumpToVoskStarDetail = ({ userId, isInApp }: { userId: string | number; isInApp?: boolean }) =>
  jump({ link: clientDeepLinks.userHonePage(userId), webPath: '/download', isInApp });
