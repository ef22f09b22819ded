import { randomUuid } from '@/platform/random';

/** A conversation bears such an id until the service has named it. */
export const DRAFT_CHAT_ID_PREFIX = 'draft-';
export const CHAT_INDEX_HREF = '/(tabs)/chat';

export const createDraftChatId = () => DRAFT_CHAT_ID_PREFIX + randomUuid();

export const isDraftChatId = (chatId?: string | null) => Boolean(chatId?.startsWith(DRAFT_CHAT_ID_PREFIX));

/** Ids also come from links and search hits; one that would lead to another address opens the new-chat screen. */
export const chatSessionHref = (chatId: string): string =>
  /^\.\.?$/.test(chatId) ? CHAT_INDEX_HREF : `${CHAT_INDEX_HREF}/${chatId.replace(/[/\\?#%]/g, encodeURIComponent)}`;

/** What follows the first "chat" segment; nothing on the new-chat route. */
function chatIdAfterChatSegment(segments: readonly string[]): string | undefined {
  const index = segments.indexOf('chat');
  const segment = index < 0 ? undefined : segments[index + 1];
  if (!segment || segment === 'index') return undefined;
  return decodeSegment(segment).trim() || undefined;
}

function decodeSegment(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    return segment;
  }
}

export function isChatIndexRoute(segments: readonly string[]): boolean {
  const index = segments.indexOf('chat');
  return index >= 0 && (segments[index + 1] === undefined || segments[index + 1] === 'index');
}

/** The chat id of a chat's path, draft ids included. */
export function getChatRouteChatIdFromPathname(pathname?: string | null): string | undefined {
  const path = pathname?.split('?')[0] ?? '';
  return chatIdAfterChatSegment(path.split('/').filter(Boolean));
}

/** The service's id of the chat on screen; a chat that is not named yet gives none. */
export function getActiveChatId(pathname: string | null | undefined, segments: readonly string[]): string | undefined {
  return [getChatRouteChatIdFromPathname(pathname), chatIdAfterChatSegment(segments)].find(
    (chatId) => chatId && !isDraftChatId(chatId),
  );
}
