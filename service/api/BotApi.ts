import type { AttachmentCard } from '@/attachments/types';

import type { AppEnv } from '../appEnv';
import type { ApiEnvelope, ApiRequest, ChatVeltaMode } from '../requestTypes';
import { BaseApi } from './BaseApi';
import type { LikeOrDislikeType } from './enums';
import { NOTIFICATION_EVENTS_HTTP_PATH, NOTIFICATION_EVENTS_TICKET_PATH } from './notificationProtocol';
import { pathSegment } from './pathSegment';
import { withQuery } from './queries';
import { STREAM_CAPABILITIES_HEADER } from './streamCapabilities';

type Mode = ChatVeltaMode | null;

interface ExtraHeaders {
  headers?: Record<string, string>;
}

export interface AttachmentRegistration {
  objectKey: string;
  fileName: string;
  mimeType: string;
  size: number;
  chatId?: string;
}

export interface NotificationEventsQuery {
  veltaMode?: ChatVeltaMode;
  cursor?: string | null;
  limit?: number;
  conversationId?: string | null;
}

/**
 * Conversations with the assistant. Chat and block ids also come from links and search hits:
 * an id that would lead to another endpoint makes an address function throw and a call reject.
 */
export class BotApi extends BaseApi {
  /** What the reads of chats and blocks announce as drawable. */
  readStreamCapabilities = '';

  constructor(env: AppEnv, request: ApiRequest, product: string | boolean = 'api') {
    super(env, request, product === 'velta' || product === true);
  }

  readHeaders(): Record<string, string> {
    return this.readStreamCapabilities ? { [STREAM_CAPABILITIES_HEADER]: this.readStreamCapabilities } : {};
  }

  sseSendMessageFirstUrl() {
    return `${this.baseUrl}/bot/api/chats`;
  }

  sseSendMessageUrl(chatId: string) {
    return `${this.chatUrl(chatId)}/blocks`;
  }

  sseResumeBlockStreamUrl(chatId: string, blockId: string, after?: string | null) {
    return withQuery(`${this.blockUrl(chatId, blockId)}/stream`, { after: after || undefined });
  }

  uploadAttachmentUrl() {
    return `${this.baseUrl}/bot/api/attachments`;
  }

  async abortBlock(chatId: string, blockId: string) {
    return this.request({
      method: 'POST',
      url: `${this.blockUrl(chatId, blockId)}/abort`,
      // The answer has ended by itself meanwhile.
      expectedErrorCodes: [409],
    });
  }

  registerAttachment(data: AttachmentRegistration): Promise<ApiEnvelope<AttachmentCard | null>> {
    return this.request({ method: 'POST', url: this.uploadAttachmentUrl(), data });
  }

  getChatConfig() {
    return this.request({ method: 'GET', url: `${this.baseUrl}/bot/api/chats/default` });
  }

  async getChatHistoryMessage(chatId: string) {
    return this.request({ method: 'GET', url: this.chatUrl(chatId), headers: this.readHeaders() });
  }

  getHistory(cursor?: string | null, limit?: number | null, mode?: Mode) {
    const page = { cursor: cursor || undefined, limit, veltaMode: mode || undefined };
    return this.request({ method: 'GET', url: withQuery(`${this.baseUrl}/bot/api/chats`, page) });
  }

  async updateChatTitle(chatId: string, data: { overview: string; veltaMode?: ChatVeltaMode }) {
    return this.request({ method: 'PATCH', url: `${this.chatUrl(chatId)}/title`, data });
  }

  async updateChatPin(chatId: string, data: { isPinned: boolean; veltaMode?: ChatVeltaMode }) {
    return this.request({ method: 'PATCH', url: `${this.chatUrl(chatId)}/pin`, data });
  }

  async deleteChat(chatId: string, mode?: Mode) {
    const query = mode === 'pro' ? '?veltaMode=pro' : '';
    return this.request({ method: 'DELETE', url: `${this.chatUrl(chatId)}${query}` });
  }

  async likeOrDislike(chatId: string, blockId: string, feedback: `${LikeOrDislikeType}`) {
    return this.request({ method: 'POST', url: `${this.blockUrl(chatId, blockId)}/feedback`, data: { feedback } });
  }

  batchGetMessages(ids: string | readonly string[], mode?: Mode, chatId?: string | null) {
    const query = { ids, veltaMode: mode || undefined, chatId: chatId?.trim() || undefined };
    return this.request({
      method: 'GET',
      url: withQuery(`${this.baseUrl}/bot/api/chats/blocks`, query),
      headers: this.readHeaders(),
    });
  }

  createNotificationEventsWsTicket(mode: ChatVeltaMode = 'pro') {
    const url = withQuery(`${this.baseUrl}${NOTIFICATION_EVENTS_TICKET_PATH}`, { veltaMode: mode });
    return this.request({ method: 'POST', url });
  }

  listNotificationEvents({ veltaMode = 'pro', cursor, limit, conversationId }: NotificationEventsQuery = {}) {
    const query = { veltaMode, cursor: cursor || undefined, limit, conversationId: conversationId || undefined };
    return this.request({
      method: 'GET',
      url: withQuery(`${this.baseUrl}${NOTIFICATION_EVENTS_HTTP_PATH}`, query),
    });
  }

  getSkillCards(language = 'en', { headers }: ExtraHeaders = {}) {
    return this.request({
      method: 'GET',
      url: `${this.baseUrl}/bot/api/skill-cards`,
      headers: { language, ...headers },
    });
  }

  async getChartReport(reportId: string, chatId?: string | null) {
    const query = chatId ? `?chatId=${encodeURIComponent(chatId)}` : '';
    return this.request({
      method: 'GET',
      url: `${this.baseUrl}/bot/api/charts/reports/${pathSegment(reportId)}${query}`,
    });
  }

  uploadAttachment(data: unknown) {
    return this.request({ method: 'POST', url: this.uploadAttachmentUrl(), data });
  }

  async getGuideConfig(userId: string | number) {
    return this.request({ method: 'GET', url: `${this.userUrl(userId)}/guide` });
  }

  async getRecommendButtons(userId: string | number) {
    return this.request({ method: 'GET', url: `${this.userUrl(userId)}/recommend/button` });
  }

  async getTips(userId: string | number) {
    return this.request({ method: 'GET', url: `${this.userUrl(userId)}/tips` });
  }

  getSuggestion(language = 'en') {
    return this.request({ method: 'GET', url: `${this.userUrl(0)}/daily/trending`, headers: { language } });
  }

  sendMessageFirst(data: object) {
    return this.request({ method: 'POST', url: this.sseSendMessageFirstUrl(), data });
  }

  async sendMessage(chatId: string, data: object) {
    return this.request({ method: 'POST', url: this.sseSendMessageUrl(chatId), data });
  }

  searchChats(data: object) {
    return this.request({ method: 'POST', url: `${this.baseUrl}/bot/api/chats/search`, data });
  }

  createShare(data: object): Promise<ApiEnvelope<{ shareId: string } | null>> {
    return this.request({ method: 'POST', url: `${this.baseUrl}/bot/social/api/ai/conversation/share`, data });
  }

  async getShareBlockIds(shareId: string) {
    const url = `${this.baseUrl}/bot/social/api/ai/conversation/share/${pathSegment(shareId)}`;
    return this.request({ method: 'GET', url });
  }

  private chatUrl(chatId: string) {
    return `${this.baseUrl}/bot/api/chats/${pathSegment(chatId)}`;
  }

  private blockUrl(chatId: string, blockId: string) {
    return `${this.chatUrl(chatId)}/blocks/${pathSegment(blockId)}`;
  }

  private userUrl(userId: string | number) {
    return `${this.baseUrl}/velta/api/users/${pathSegment(userId)}`;
  }
}
