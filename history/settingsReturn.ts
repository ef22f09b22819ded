import { CHAT_INDEX_HREF, chatSessionHref, getChatRouteChatIdFromPathname } from '@/chat/engine/chatIds';

export const HOME_HREF = '/(tabs)/home';

/** Where the person was when the drawer opened the settings. */
let settingsReturnHref: string | null = null;

export function resolveTabReturnHref(pathname: string, segments: readonly string[]): string {
  if (segments.includes('home')) return HOME_HREF;
  const chatId = getChatRouteChatIdFromPathname(pathname);
  if (chatId) return chatSessionHref(chatId);
  return segments.includes('chat') ? CHAT_INDEX_HREF : HOME_HREF;
}

export function rememberSettingsReturnHref(pathname: string, segments: readonly string[]) {
  settingsReturnHref = resolveTabReturnHref(pathname, segments);
}

/** Tells the way back once. */
export function consumeSettingsReturnHref(): string | null {
  const href = settingsReturnHref;
  settingsReturnHref = null;
  return href;
}
