/*
 * Finds a text in the caller's chats and returns one hit for each block that contains it, with an
 * excerpt and a path to the block. Marks are removed before the search, so the place that was
 * found fits the text from which the excerpt is cut. Hits keep the order of the chat history and
 * are collected anew for each page.
 */
import { data } from '../../replies';
import type { ServiceParts } from '../../serviceParts';
import { accountData, callingUser } from '../accounts';
import { chatData, listedChats } from './chatData';

const PAGE_SIZE = 10;

/** Without the marks of emphasis, headings, tables and cards. */
const plainText = (message: string) =>
  message
    .replace(/\$card\$.*?\$\/card\$|\*+|:?-{3,}:?/g, '')
    .replace(/[\s#|]+/g, ' ')
    .trim();

/** The words around the place where the text was found. */
function excerpt(message: string, at: number) {
  // A hit at 100 in a text of 300 characters shows 60 to 180 with an ellipsis on both sides. A hit
  // at 10 starts at 0 and has none in front.
  const from = Math.max(0, at - 40);
  const text = message.slice(from, at + 80);
  return `${from > 0 ? '…' : ''}${text.trim()}${at + 80 < message.length ? '…' : ''}`;
}

export function search({ routes, state }: ServiceParts) {
  const accounts = state.part(accountData);
  const known = state.part(chatData);

  routes.signed('GET /bot/search/api/modules/velta', ({ headers, query }) => {
    const wanted = (query.get('q') ?? '').toLowerCase();
    const from = Number(query.get('cursor') ?? 0);
    const hits = listedChats(known(), callingUser(accounts(), headers).userId).flatMap(({ overview, blocks }) =>
      blocks.flatMap(({ chatId, blockId, message }) => {
        const text = plainText(message);
        // Both sides are in lower case. An empty query is found at place 0 of every block, so it
        // returns them all.
        const at = text.toLowerCase().indexOf(wanted);
        if (at < 0) return [];
        const url = `/chats/${chatId}/blocks/${blockId}`;
        const description = excerpt(text, at);
        return [
          {
            id: `${chatId}_${blockId}`,
            module: 'velta',
            name: overview,
            title: overview,
            description,
            button: '',
            url,
          },
        ];
      }),
    );
    // The cursor counts hits, unlike the time used by the history. With 25 hits the pages start at
    // 0, 10 and 20, and the last one has no next cursor.
    const next = from + PAGE_SIZE < hits.length ? String(from + PAGE_SIZE) : null;
    return data(hits.slice(from, from + PAGE_SIZE), { _meta: { next_cursor: next } });
  });
}
