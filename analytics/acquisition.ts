import { decodeComponent } from '@/service/utils/unknownValues';
import { VELTA_SCHEME } from '@/session/deepLinks';

const TOUCH_FIELDS = ['source', 'medium', 'campaign', 'content', 'term'] as const;

/** One contact that led somebody to the product. A field is present only when it holds something. */
export type AcqTouch = Partial<Record<(typeof TOUCH_FIELDS)[number], string>> & { capturedAt?: number };

type MaybeTouch = AcqTouch | null | undefined;
type Search = string | URLSearchParams;

const INVITE_CODE_KEYS = ['c', 'inviteCode', 'invite_code'] as const;

/** The query keys that travel on from page to page. */
export const VELTA_ATTRIBUTION_QUERY_KEYS = [
  ...INVITE_CODE_KEYS,
  'utm_source',
  'utm_medium',
  'utm_campaign',
  'utm_content',
  'utm_term',
  'mediaSource',
  'channel',
  'campaign',
  'campaignId',
  'utm_campaignId',
  'utm_campaignid',
  'pid',
  'sub',
] as const;

export const VELTA_DEEPLINK_SCHEME = VELTA_SCHEME;

/** Trimmed after the choice: a value of blanks still wins, and gives nothing. */
const firstOf = (...values: (string | null | undefined)[]) => values.find(Boolean)?.trim() ?? '';

const filled = (pairs: (readonly [string, string | null | undefined])[]) =>
  pairs.filter((pair): pair is [string, string] => Boolean(pair[1]));

export function parseInviteCodeFromSearch(search: Search): string {
  const query = new URLSearchParams(search);
  return firstOf(...INVITE_CODE_KEYS.map((key) => query.get(key)));
}

/** The whole address is decoded first, since attribution links carry the app's own link inside a parameter. */
export function parseInviteCodeFromUrl(url: string): string {
  if (!url) return '';
  try {
    const decoded = decodeURIComponent(url);
    const address = decoded.includes('://') ? new URL(decoded) : new URL(decoded, 'https://link.invalid');
    return parseInviteCodeFromSearch(address.search);
  } catch {
    return decodeComponent(/[?&]c=([^&]*)/i.exec(url)?.[1] ?? '')?.trim() ?? '';
  }
}

/** A search term alone makes no touch. */
export const hasAcqTouch = (touch?: MaybeTouch) =>
  Boolean(touch?.source || touch?.medium || touch?.campaign || touch?.content);

type UtmFields = Partial<
  Record<`utm_${(typeof TOUCH_FIELDS)[number]}` | 'channel' | 'mediaSource' | 'campaignId' | 'campaign', string | null>
>;

export function touchFromUtm(fields: UtmFields): AcqTouch | undefined {
  const touch: AcqTouch = Object.fromEntries(
    filled([
      ['source', firstOf(fields.utm_source, fields.channel, fields.mediaSource)],
      ['medium', firstOf(fields.utm_medium)],
      ['campaign', firstOf(fields.utm_campaign, fields.campaignId, fields.campaign)],
      ['content', firstOf(fields.utm_content)],
      ['term', firstOf(fields.utm_term)],
    ]),
  );
  return hasAcqTouch(touch) ? { ...touch, capturedAt: Date.now() } : undefined;
}

export const acqTouchToProfile = (prefix: string, touch?: MaybeTouch): Record<string, string> =>
  Object.fromEntries(filled(TOUCH_FIELDS.map((field) => [`${prefix}_${field}`, touch?.[field]])));

export const buildAcqProfileProps = (first?: MaybeTouch, last?: MaybeTouch) => ({
  ...acqTouchToProfile('acq_first', first),
  ...acqTouchToProfile('acq_last', last),
});

export const buildFirstTouchProfileProps = (touch?: MaybeTouch) => acqTouchToProfile('first_touch', touch);

export const acqTouchToUtmParams = (touch?: MaybeTouch) => new URLSearchParams(acqTouchToProfile('utm', touch));

export function pickAttributionSearchParams(search: Search = ''): URLSearchParams {
  const query = new URLSearchParams(search);
  return new URLSearchParams(filled(VELTA_ATTRIBUTION_QUERY_KEYS.map((key) => [key, query.get(key)?.trim()])));
}

interface SharedChat {
  origin: string;
  locale?: string | null;
  shareId: string;
  inviteCode?: string | null;
}

export function buildChatShareUrl({ origin, locale, shareId, inviteCode }: SharedChat): string {
  const language = locale && locale !== 'en' ? `/${locale}` : '';
  const url = new URL(`${origin.replace(/\/$/, '')}${language}/share/${shareId}`);
  if (inviteCode) url.searchParams.set('c', inviteCode);
  const touch = { source: 'user_share', medium: 'referral', campaign: 'chat_share', content: shareId };
  acqTouchToUtmParams(touch).forEach((value, key) => url.searchParams.set(key, value));
  return url.toString();
}

interface DownloadOptions {
  /** The current page's query unless it is given. */
  search?: Search;
  acq?: MaybeTouch;
  inviteCode?: string | null;
  /** Takes the place of "utm_content", unless it is empty. */
  qrContent?: string;
}

export function buildAttributedDownloadUrl(base: string, options: DownloadOptions = {}): string {
  const { search = globalThis.window?.location?.search, acq, inviteCode, qrContent = 'download_qr' } = options;
  const url = new URL(base);
  const query = url.searchParams;
  for (const pairs of [acqTouchToUtmParams(acq), pickAttributionSearchParams(search)]) {
    pairs.forEach((value, key) => query.set(key, value));
  }
  const code = inviteCode?.trim() || parseInviteCodeFromSearch(query);
  if (code) query.set('c', code);
  if (qrContent) query.set('utm_content', qrContent);
  return url.toString();
}

export function buildVeltaDeeplink(parameters: Record<string, string | null | undefined> = {}): string {
  const query = new URLSearchParams(filled(Object.entries(parameters))).toString();
  return `${VELTA_DEEPLINK_SCHEME}://deeplink${query && `?${query}`}`;
}
