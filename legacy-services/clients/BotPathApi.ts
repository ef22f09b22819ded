/*
 * Describes chat requests without sending them. Each method returns a descriptor that pairs an
 * HTTP method with a function that builds the path from its arguments, so a caller first picks the
 * endpoint and then fills in the ids. Paths grow from shared helpers: a block's path extends its
 * chat's, which extends `CHATS`. Ids placed in a path go through `pathSegment`, and most optional
 * values go through `withQuery`.
 */
import type { NotificationEventsQuery } from '@/service/api/BotApi';
import { pathSegment } from '@/service/api/pathSegment';
import { withQuery } from '@/service/api/queries';
import { type AppEnv, getApiUrl, getVeltaUrl } from '@/service/appEnv';

import { endpoint, type Id } from './GatewayApi';

type Optional<T> = T | null | undefined;

const CHATS = '/bot/api/chats';
const SHARES = '/bot/social/api/ai/conversation/share';

const user = (userId: Id) => `/velta/api/users/${pathSegment(userId)}`;
const chat = (chatId: string) => `${CHATS}/${pathSegment(chatId)}`;
/**
 * With ids that `pathSegment` leaves unchanged, chat `c1` and block `b2` give
 * `/bot/api/chats/c1/blocks/b2`.
 */
const block = (chatId: string, blockId: string) => `${chat(chatId)}/blocks/${pathSegment(blockId)}`;

/** The chat endpoints, for callers that make the requests themselves. */
export class BotPathApi {
  readonly baseUrl: string;

  constructor(env: AppEnv, baseKind = 'api') {
    // Every kind other than `velta` gets the general API address.
    this.baseUrl = baseKind === 'velta' ? getVeltaUrl(env) : getApiUrl(env);
  }

  getGuideConfig() {
    return endpoint(this, 'GET', (userId: Id) => `${user(userId)}/guide`);
  }

  getRecommendButtons() {
    return endpoint(this, 'GET', (userId: Id) => `${user(userId)}/recommend/button`);
  }

  getTips() {
    return endpoint(this, 'GET', (userId: Id) => `${user(userId)}/tips`);
  }

  getChatConfig() {
    return endpoint(this, 'GET', () => `${CHATS}/default`);
  }

  sendMessageFirst() {
    return endpoint(this, 'POST', () => CHATS);
  }

  sendMessage() {
    return endpoint(this, 'POST', (chatId: string) => `${chat(chatId)}/blocks`);
  }

  abortBlock() {
    return endpoint(this, 'POST', (chatId: string, blockId: string) => `${block(chatId, blockId)}/abort`);
  }

  registerAttachment() {
    return endpoint(this, 'POST', () => '/bot/api/attachments');
  }

  /**
   * Shares the descriptor of `registerAttachment`, so a change to that path changes both.
   */
  uploadAttachment() {
    return this.registerAttachment();
  }

  resumeBlockStream() {
    // An empty `after` is turned into undefined, so it means the same as none.
    return endpoint(this, 'GET', (chatId: string, blockId: string, after?: Optional<string>) =>
      withQuery(`${block(chatId, blockId)}/stream`, { after: after || undefined }),
    );
  }

  getHistory() {
    // Empty texts become undefined, but `limit` is handed over as it is, so 0 stays 0.
    return endpoint(this, 'GET', (cursor?: Optional<string>, limit?: Optional<number>, veltaMode?: Optional<string>) =>
      withQuery(CHATS, { cursor: cursor || undefined, limit, veltaMode: veltaMode || undefined }),
    );
  }

  getChatHistoryMessage() {
    // The helper itself is the path builder, since the endpoint is the chat's own path.
    return endpoint(this, 'GET', chat);
  }

  updateChatTitle() {
    return endpoint(this, 'PATCH', (chatId: string) => `${chat(chatId)}/title`);
  }

  updateChatPin() {
    return endpoint(this, 'PATCH', (chatId: string) => `${chat(chatId)}/pin`);
  }

  deleteChat() {
    return endpoint(
      this,
      'DELETE',
      (chatId: string, mode?: Optional<string>) => `${chat(chatId)}${mode === 'pro' ? '?veltaMode=pro' : ''}`,
    );
  }

  searchChats() {
    return endpoint(this, 'POST', () => `${CHATS}/search`);
  }

  likeOrDislike() {
    return endpoint(this, 'POST', (chatId: string, blockId: string) => `${block(chatId, blockId)}/feedback`);
  }

  createShare() {
    return endpoint(this, 'POST', () => SHARES);
  }

  getShareBlockIds() {
    return endpoint(this, 'GET', (shareId: string) => `${SHARES}/${pathSegment(shareId)}`);
  }

  batchGetMessages() {
    return endpoint(
      this,
      'GET',
      (ids: string | readonly string[], veltaMode?: Optional<string>, chatId?: Optional<string>) =>
        withQuery(`${CHATS}/blocks`, { ids, veltaMode: veltaMode || undefined, chatId: chatId?.trim() || undefined }),
    );
  }

  createNotificationEventsWsTicket() {
    // The default applies only to a missing or undefined mode; an empty text is passed on.
    return endpoint(this, 'POST', (veltaMode = 'pro') =>
      withQuery(`${CHATS}/notification-events/ws-ticket`, { veltaMode }),
    );
  }

  listNotificationEvents() {
    // The whole query may be missing. `veltaMode` falls back to `pro` on null or undefined but
    // keeps an empty text, unlike `cursor` and `conversationId`, where an empty text is dropped.
    return endpoint(this, 'GET', (query?: Optional<NotificationEventsQuery>) =>
      withQuery(`${CHATS}/notification-events`, {
        veltaMode: query?.veltaMode ?? 'pro',
        cursor: query?.cursor || undefined,
        limit: query?.limit,
        conversationId: query?.conversationId || undefined,
      }),
    );
  }

  getSuggestion() {
    return endpoint(this, 'GET', (userId: Id) => `${user(userId)}/daily/trending`);
  }
}

/**
 * Both names stand for the same class, so instances made through either are interchangeable.
 */
export { BotPathApi as BotApiPathBuilder };
