export const VELTA_SCHEME = 'velta';
/** Links of older versions still arrive on this scheme. */
export const VELTA_LEGACY_SCHEME = 'rizuvad';
export const APP_SCHEMES = [VELTA_SCHEME, VELTA_LEGACY_SCHEME];

const GOOGLE_OAUTH_PATH = 'oauth/google/callback';
const QUINTARA_OAUTH_PATH = 'oauth/quintara/callback';
const QUINTARA_FLOW_PATH = 'quintara/flow/callback';

const CALLBACK_STATUSES = ['success', 'cancelled', 'error'] as const;
export type QuintaraCallbackStatus = (typeof CALLBACK_STATUSES)[number];

export interface QuintaraOAuthCallback {
  status: QuintaraCallbackStatus;
  code?: string;
  reason?: string;
  message?: string;
}

export interface QuintaraFlowCallback {
  status: QuintaraCallbackStatus;
  /** Where the flow wants the app to go next. */
  target?: string;
  message?: string;
}

export const googleOAuthRedirectUri = () => `${VELTA_SCHEME}://${GOOGLE_OAUTH_PATH}`;
export const quintaraOAuthRedirectUri = () => `${VELTA_SCHEME}://${QUINTARA_OAUTH_PATH}`;

interface LinkParts {
  scheme: string;
  host: string;
  path: string;
  query: string;
}

/** Taken apart by hand: platforms differ in what they make of the host in addresses of an app's own scheme. */
function linkParts(url: string): LinkParts | null {
  const match = /^([a-z][a-z0-9+.-]*):\/\/([^/?#:\s<>^|]*(?::\d*)?)(\/[^?#]*)?(\?[^#]*)?(?:#|$)/i.exec(url.trim());
  if (!match) return null;
  const [, scheme = '', host = '', path = '', query = ''] = match;
  return { scheme: scheme.toLowerCase(), host, path, query: query === '?' ? '' : query };
}

export const normalizeVeltaDeepLink = (url: string) =>
  url.includes('://') ? url : `${VELTA_SCHEME}://${url.replace(/^\//, '')}`;

/** The parts of an address on one of the app's schemes; nothing for any other. */
function appLinkParts(url: string): LinkParts | null {
  const parts = linkParts(normalizeVeltaDeepLink(url));
  return parts && APP_SCHEMES.includes(parts.scheme) ? parts : null;
}

export const isVeltaSchemeUrl = (url: string) => appLinkParts(url) !== null;

const withoutSlashes = (text: string) => text.replaceAll('/', '');

/** The first segment of a path may stand where a host would stand, or after three slashes. */
const leadsTo = ({ host, path }: LinkParts, callbackPath: string) =>
  withoutSlashes(host + path).endsWith(withoutSlashes(callbackPath)) || path.includes(callbackPath);

export function matchesOAuthCallbackPath(url: string, callbackPath: string): boolean {
  const parts = appLinkParts(url);
  return parts !== null && leadsTo(parts, callbackPath);
}

export const isGoogleOAuthCallbackUrl = (url: string) => matchesOAuthCallbackPath(url, GOOGLE_OAUTH_PATH);

/** Status and the named texts of a callback; nothing for another address or an unknown status. */
function parseCallback<Name extends string>(url: string, callbackPath: string, names: readonly Name[]) {
  const parts = url ? appLinkParts(url) : null;
  if (!parts || !leadsTo(parts, callbackPath)) return null;
  const query = new URLSearchParams(parts.query);
  const status = CALLBACK_STATUSES.find((known) => known === query.get('status'));
  if (!status) return null;
  const texts = names.flatMap((name) => {
    const text = query.get(name);
    return text === null ? [] : [[name, text]];
  });
  return { status, ...(Object.fromEntries(texts) as Partial<Record<Name, string>>) };
}

export const parseQuintaraOAuthCallbackUrl = (url: string): QuintaraOAuthCallback | null =>
  parseCallback(url, QUINTARA_OAUTH_PATH, ['code', 'reason', 'message']);
export const isQuintaraOAuthCallbackUrl = (url: string) => parseQuintaraOAuthCallbackUrl(url) !== null;

/** The callback as a route of the app. */
export function quintaraOAuthCallbackRoutePath(url: string): string | null {
  if (!isQuintaraOAuthCallbackUrl(url)) return null;
  return `/${QUINTARA_OAUTH_PATH}${appLinkParts(url)?.query ?? ''}`;
}

export function buildQuintaraOAuthCallbackUrl({ status, code, message }: QuintaraOAuthCallback): string {
  const query = new URLSearchParams({ status });
  if (code) query.set('code', code);
  if (message) query.set('message', message);
  return `${quintaraOAuthRedirectUri()}?${query}`;
}

export const parseQuintaraFlowCallbackUrl = (url: string): QuintaraFlowCallback | null =>
  parseCallback(url, QUINTARA_FLOW_PATH, ['target', 'message']);
export const isQuintaraFlowCallbackUrl = (url: string) => parseQuintaraFlowCallbackUrl(url) !== null;
