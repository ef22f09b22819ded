import { openLink } from '@/platform/links';
import { schemeOf } from '@/platform/schemeOf';
import { isListedHost } from '@/service/listedHosts';
import { APP_SCHEMES } from '@/session/deepLinks';

/** Addresses on other schemes never come to a page that shows payments; the system gets them. */
export const PAYMENT_WEBVIEW_ORIGIN_WHITELIST = [
  'https://*',
  'http://*',
  'about:*',
  'javascript:*',
  'data:*',
  'blob:*',
  'alipays:*',
  'alipayhk:*',
  'alipay:*',
  'intent:*',
];

/** Brokerage pages report by links of the app's own schemes; without these entries nobody here would be asked. */
export const NAVIGATION_ORIGIN_WHITELIST = [
  ...PAYMENT_WEBVIEW_ORIGIN_WHITELIST,
  ...APP_SCHEMES.map((scheme) => `${scheme}:*`),
];

const NON_NAVIGATIONAL_SCHEMES = ['about', 'javascript', 'data', 'blob'];
const WALLET_SCHEMES = ['alipays', 'alipayhk', 'alipay'];
/** Schemes that reach into the device or run code: no page may hand them to the system. */
const NEVER_OPENED_SCHEMES = ['file', 'content', ...NON_NAVIGATIONAL_SCHEMES];

const SCHEME = /^[a-z][a-z0-9+.-]*$/i;

export const isNonNavigationalSchemeUrl = (address: string) =>
  NON_NAVIGATIONAL_SCHEMES.includes(schemeOf(address) ?? '');

export function isCustomSchemeUrl(address: string) {
  const scheme = schemeOf(address);
  return scheme !== undefined && scheme !== 'http' && scheme !== 'https';
}

function parseWebUrl(address: string): URL | null {
  try {
    const url = new URL(address);
    return /^https?:$/.test(url.protocol) && url.hostname ? url : null;
  } catch {
    return null;
  }
}

/** Pages on which cards and wallets confirm a payment. */
export function isPaymentPassthroughUrl(address: string) {
  const host = parseWebUrl(address)?.hostname;
  return host !== undefined && isListedHost('passThroughDomains', host);
}

export interface WalletLaunch {
  /** For another app. */
  target: string;
  /** What the page loads when no app takes the target. */
  fallbackUrl: string | null;
}

const INTENT_MARKER = '#Intent;';

function decodeWebUrl(value: string | undefined): string | null {
  try {
    const address = decodeURIComponent(value ?? '');
    return parseWebUrl(address) ? address : null;
  } catch {
    return null;
  }
}

/** intent://host/path#Intent;scheme=…;S.browser_fallback_url=…;end */
function parseIntentLink(address: string): WalletLaunch | null {
  const marker = address.indexOf(INTENT_MARKER);
  if (marker < 0) return null;
  const parameters = new Map(
    address
      .slice(marker + INTENT_MARKER.length)
      .split(';')
      .filter((piece) => piece.includes('='))
      .map((piece) => [piece.slice(0, piece.indexOf('=')), piece.slice(piece.indexOf('=') + 1)]),
  );
  const scheme = parameters.get('scheme')?.toLowerCase() ?? '';
  if (!SCHEME.test(scheme)) return null;
  return {
    target: `${scheme}://${address.slice('intent://'.length, marker)}`,
    fallbackUrl: decodeWebUrl(parameters.get('S.browser_fallback_url')),
  };
}

export function resolveWalletLaunch(address: string): WalletLaunch | null {
  const scheme = schemeOf(address);
  if (scheme === 'intent') return parseIntentLink(address);
  return scheme && WALLET_SCHEMES.includes(scheme) ? { target: address, fallbackUrl: null } : null;
}

/** Queries of these pages carry request tokens and codes, and console lines travel with crash reports. */
export const withoutQuery = (address: string) => address.replace(/[?#].*$/s, '');

export async function openWalletApp(target: string): Promise<boolean> {
  if (NEVER_OPENED_SCHEMES.includes(schemeOf(target) ?? '')) return false;
  try {
    await openLink(target);
    return true;
  } catch (error) {
    // Android's message repeats the whole address.
    const name = error instanceof Error ? error.name : 'Error';
    console.warn(`[wallet] open failed, fall back to H5: ${withoutQuery(target)}`, name);
    return false;
  }
}

type HostCheck = (address: string) => boolean;

type NavigationDecision =
  | { kind: 'allow'; log?: string }
  /** Another app takes over; the page stays where it is. */
  | { kind: 'launch'; launch: WalletLaunch; log: string }
  /** `openInSystem`: a link of the app itself that comes back as an incoming link. */
  | { kind: 'refuse'; openInSystem?: string; log?: string };

/** What happens with an address that a page is about to open. */
export function decideNavigation(address: string, isTopFrame: boolean, hostAllows?: HostCheck): NavigationDecision {
  const allowed = () => !address || !hostAllows || hostAllows(address);

  if (isNonNavigationalSchemeUrl(address)) return { kind: 'allow' };
  const launch = resolveWalletLaunch(address);
  if (launch) return { kind: 'launch', launch, log: `[webview-nav] wallet ${withoutQuery(launch.target)}` };
  if (isCustomSchemeUrl(address)) {
    const openInSystem = allowed() && APP_SCHEMES.includes(schemeOf(address) ?? '') ? address : undefined;
    return { kind: 'refuse', openInSystem };
  }
  if (isPaymentPassthroughUrl(address)) {
    return { kind: 'allow', log: `[webview-nav] allow-passthrough ${withoutQuery(address)}` };
  }
  if (!isTopFrame || allowed()) return { kind: 'allow' };
  return { kind: 'refuse', log: `[webview-nav] block ${withoutQuery(address)}` };
}

/** In-page route changes and redirects are never asked about; a page that has got somewhere is checked once more. */
export const mayStayOn = (address: string, hostAllows?: HostCheck) =>
  !address ||
  !hostAllows ||
  isNonNavigationalSchemeUrl(address) ||
  isPaymentPassthroughUrl(address) ||
  hostAllows(address);
