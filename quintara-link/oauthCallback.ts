import type { Href, router } from 'expo-router';

import { chatSessionHref } from '@/chat/engine/chatIds';
import type { QuintaraCallbackStatus } from '@/session/deepLinks';

/** Where a link flow began, and leads back to. */
export type QuintaraAuthReturnTo = { source: 'account' } | { source: 'chat'; chatId?: string };

export function returnToHref(target: QuintaraAuthReturnTo): Href {
  if (target.source !== 'chat') return '/(settings)/account';
  return target.chatId ? (chatSessionHref(target.chatId) as Href) : '/(tabs)/home';
}

export interface OAuthCallbackProcessResult {
  /** The address was a callback. */
  ok: boolean;
  /** The same callback came a moment ago by another way. */
  deduped?: boolean;
  navigated?: boolean;
  status?: QuintaraCallbackStatus;
}

// No account can be linked yet, so no callback belongs to a flow of this app.
export const isQuintaraOAuthCallbackRecentlyHandled = (_url: string): boolean => false;
export const dismissQuintaraOAuthCancelled = (_url?: string) => {};
export const processQuintaraOAuthCallbackUrl = async (
  _url: string,
  _router: Pick<typeof router, 'replace'>,
): Promise<OAuthCallbackProcessResult> => ({ ok: false });
