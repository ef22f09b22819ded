/*
 * Reads links to the brokerage's trading app and tells whether one asks to connect an account or
 * names a hosted page. Both questions go through readAppLink, which throws on text that is no URL,
 * so the callers catch that themselves.
 */
import { QUINTARA_APP_SCHEME } from './addresses';

/** Pages that the brokerage hosts. */
export type QuintaraFlowTarget = 'account-opening' | 'deposit';

export interface QuintaraFlowLink {
  target: QuintaraFlowTarget;
  /** What the page is told. */
  extra: Record<string, string>;
}

const FLOW_TARGETS: readonly string[] = ['account-opening', 'deposit'] satisfies QuintaraFlowTarget[];
const EXTRA_KEYS = ['currency', 'region', 'price', 'issue', 'source'];

const isFlowTarget = (name: string): name is QuintaraFlowTarget => FLOW_TARGETS.includes(name);

/** Answers write these links with or without the scheme. */
function readAppLink(link: string | null | undefined): { name: string; query: URLSearchParams } | undefined {
  if (!link?.trim()) return undefined;
  const url = new URL(link.includes('://') ? link : `${QUINTARA_APP_SCHEME}://${link}`);
  if (url.protocol !== `${QUINTARA_APP_SCHEME}:`) return undefined;
  return { name: (url.host + url.pathname).replace(/^\/+|\/+$/g, ''), query: url.searchParams };
}

/** Whether the link asks the person to connect an account. */
export function isQuintaraAuthLink(text?: string | null): boolean {
  try {
    const name = readAppLink(text)?.name;
    return name === 'auth' || Boolean(name?.endsWith('/auth'));
  } catch {
    // Reached when the text cannot be parsed; then only the exact plain form still counts.
    return text?.trim() === `${QUINTARA_APP_SCHEME}://auth`;
  }
}

export function parseQuintaraFlowLink(text?: string | null): QuintaraFlowLink | undefined {
  try {
    const link = readAppLink(text);
    if (!link || !isFlowTarget(link.name)) return undefined;
    // Only the listed keys are passed on; a missing or blank value becomes '' and is filtered out.
    const extra = EXTRA_KEYS.map((key) => [key, link.query.get(key)?.trim() ?? '']).filter(([, value]) => value);
    return { target: link.name, extra: Object.fromEntries(extra) as Record<string, string> };
  } catch {
    return undefined;
  }
}

export const isQuintaraFlowLink = (text?: string | null) => parseQuintaraFlowLink(text) !== undefined;
