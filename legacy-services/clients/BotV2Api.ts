/*
 * Turns the endpoint descriptors into requests. Each sending method picks a descriptor from
 * `paths` and gives `send` the path's arguments as a list, with a body or headers where needed.
 * `send` builds the URL and calls the inherited `request`, whose result goes back to the caller.
 * The lists are positional, so their order must follow the path builder's parameters.
 */
import { BaseApi } from '@/service/api/BaseApi';
import type { NotificationEventsQuery } from '@/service/api/BotApi';
import type { AppEnv } from '@/service/appEnv';
import type { ApiCall, ApiRequest } from '@/service/requestTypes';

import { BotPathApi } from './BotPathApi';
import { type ApiPathDescriptor, type Id } from './GatewayApi';

/** Makes the requests that `BotPathApi` describes. */
export class BotV2Api extends BaseApi {
  private readonly paths: BotPathApi;

  /**
   * The same flag sets the base for the parent class and for the paths, which keeps the two in
   * agreement.
   */
  constructor(env: AppEnv, request: ApiRequest, useProductBase = false) {
    super(env, request, useProductBase);
    this.paths = new BotPathApi(env, useProductBase ? 'velta' : 'api');
  }

  getRecommendButtons(userId: Id) {
    return this.send(this.paths.getRecommendButtons(), [userId]);
  }

  getTips(userId: Id) {
    return this.send(this.paths.getTips(), [userId]);
  }

  /** The signed headers name the language. */
  getChatConfig(_locale?: string) {
    return this.send(this.paths.getChatConfig(), []);
  }

  sendMessageFirst(data: object) {
    return this.send(this.paths.sendMessageFirst(), [], { data });
  }

  sendMessage(chatId: string, data: object) {
    return this.send(this.paths.sendMessage(), [chatId], { data });
  }

  abortBlock(chatId: string, blockId: string) {
    return this.send(this.paths.abortBlock(), [chatId, blockId]);
  }

  /**
   * Sends nothing; it only builds the address, for a caller that opens the stream itself.
   */
  sseResumeBlockStreamUrl(chatId: string, blockId: string, after?: string | null) {
    return this.paths.resumeBlockStream().getPath(chatId, blockId, after);
  }

  getHistory(cursor?: string | null, limit?: number | null, veltaMode?: string | null) {
    return this.send(this.paths.getHistory(), [cursor, limit, veltaMode]);
  }

  getChatHistoryMessage(chatId: string) {
    return this.send(this.paths.getChatHistoryMessage(), [chatId]);
  }

  updateChatTitle(chatId: string, data: object) {
    return this.send(this.paths.updateChatTitle(), [chatId], { data });
  }

  updateChatPin(chatId: string, data: object) {
    return this.send(this.paths.updateChatPin(), [chatId], { data });
  }

  /**
   * For chat `c1` and mode `pro` the request is a DELETE of `/bot/api/chats/c1?veltaMode=pro`,
   * provided `pathSegment` leaves the id unchanged.
   */
  deleteChat(chatId: string, mode?: string | null) {
    return this.send(this.paths.deleteChat(), [chatId, mode]);
  }

  searchChats(data: object) {
    return this.send(this.paths.searchChats(), [], { data });
  }

  likeOrDislike(chatId: string, blockId: string, feedback: string) {
    // The path names the block, and the feedback text travels in the body under its own key.
    return this.send(this.paths.likeOrDislike(), [chatId, blockId], { data: { feedback } });
  }

  createShare(data: object) {
    return this.send(this.paths.createShare(), [], { data });
  }

  getShareBlockIds(shareId: string) {
    return this.send(this.paths.getShareBlockIds(), [shareId]);
  }

  batchGetMessages(ids: string | readonly string[], veltaMode?: string | null, chatId?: string | null) {
    return this.send(this.paths.batchGetMessages(), [ids, veltaMode, chatId]);
  }

  createNotificationEventsWsTicket(veltaMode?: string) {
    // An undefined mode still takes a place in the list, and the path builder's default of `pro`
    // then applies.
    return this.send(this.paths.createNotificationEventsWsTicket(), [veltaMode]);
  }

  listNotificationEvents(query?: NotificationEventsQuery) {
    return this.send(this.paths.listNotificationEvents(), [query]);
  }

  getSuggestion(language = 'en') {
    // The path needs a user id, and 0 is sent for every caller; only the `language` header varies.
    return this.send(this.paths.getSuggestion(), [0], { headers: { language } });
  }

  /**
   * `NoInfer` makes the descriptor alone decide the argument types, so a list that does not fit it
   * is a type error instead of widening the type.
   */
  private async send<Arguments extends unknown[]>(
    { method, getPath }: ApiPathDescriptor<Arguments>,
    values: NoInfer<Arguments>,
    extras?: Pick<ApiCall, 'data' | 'headers'>,
  ) {
    // `getPath` has been taken off its descriptor and is called without it, so a path builder must
    // not rely on `this`.
    return this.request({ method, url: getPath(...values), ...extras });
  }
}
