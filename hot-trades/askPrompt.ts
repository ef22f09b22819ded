import { appTranslator } from '@/i18n/translator';
import { withQuery } from '@/service/api/queries';

import type { HotCard } from './hotCards';

/** A link into the trading app, which expects web addresses to be encoded twice. */
export function buildQuintaraDeepLink(target: string, params: Record<string, string> = {}): string {
  const query: Record<string, string> = { target };
  for (const [name, value] of Object.entries(params)) {
    query[name] = value.startsWith('http') ? encodeURIComponent(value) : value;
  }
  return withQuery('quintara://client/deeplink', query);
}

export function buildHotCardAskVeltaPrompt({ title, feedId }: Pick<HotCard, 'title' | 'feedId'>): string {
  const leadIn = appTranslator.t('velta-persona:hot-card-ask-velta-placeholder');
  const label = title.trim().replace(/[[\]()]/g, '\\$&');
  return `${leadIn}: [${label}](${buildQuintaraDeepLink('stravDetail', { feedId })})`;
}
