import type { HistorySearchResult } from './searchService';

/** Where a hit leads. */
export interface HistorySearchSelection {
  chatId: string;
  /** Absent when the hit names only the chat. */
  blockId?: string;
}

/** Ids of hits are the chat's id and the message's, joined by the last "_". */
export function parseVeltaSearchResultId(id?: string | null): HistorySearchSelection | null {
  const text = id?.trim() ?? '';
  const split = text.lastIndexOf('_');
  if (split <= 0 || split === text.length - 1) return null;
  return { chatId: text.slice(0, split), blockId: text.slice(split + 1) };
}

function parseQuery(url: string): HistorySearchSelection | null {
  if (!url) return null;
  try {
    const path = url.startsWith('/') ? url : `/${url}`;
    const { searchParams } = new URL(url.includes('://') ? url : `https://velta.invalid${path}`);
    const chatId = (searchParams.get('chatId') ?? searchParams.get('chat_id'))?.trim();
    const blockId = (searchParams.get('blockId') ?? searchParams.get('block_id'))?.trim();
    return chatId ? { chatId, blockId: blockId || undefined } : null;
  } catch {
    return null;
  }
}

function parseUrl(url: string): HistorySearchSelection | null {
  const [path = ''] = url.split(/[?#]/);
  const [, chatId, blockId] = /\/chats\/([^/]+)\/blocks\/([^/]+)/i.exec(path) ?? /\/chats?\/([^/]+)/i.exec(path) ?? [];
  return chatId ? { chatId, blockId } : parseQuery(url);
}

export function resolveVeltaSearchSelection({ id, url }: HistorySearchResult): HistorySearchSelection | null {
  const chatId = id?.trim() ?? '';
  return (
    parseVeltaSearchResultId(id) ??
    parseUrl(url?.trim() ?? '') ??
    (chatId && !chatId.includes('_') ? { chatId, blockId: undefined } : null)
  );
}
