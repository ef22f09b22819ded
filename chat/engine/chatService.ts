import type { AppLocale } from '@/i18n/appLocale';
import { useLocaleStore } from '@/i18n/localeStore';
import { BotApi } from '@/service/api/BotApi';
import type { LikeOrDislikeType } from '@/service/api/enums';
import type { NotificationEventsPage, NotificationWsTicket } from '@/service/api/notificationProtocol';
import { CARD_STREAM_CAPABILITIES } from '@/service/api/streamCapabilities';
import { ToolPresentationApi } from '@/service/api/ToolPresentationApi';
import { getAppEnv } from '@/service/appEnv';
import { transferReqLanguage } from '@/service/clientHeaders';
import { whenProKnown } from '@/service/proSettings';
import { createApiRequest } from '@/service/request';
import type { ApiEnvelope, ChatVeltaMode } from '@/service/requestTypes';
import { isUnauthorizedError } from '@/service/unauthorized';
import { serverNow } from '@/service/utils/serverNow';
import {
  isRecord,
  numberOf,
  recordsOf,
  replyCode,
  textOf,
  textOrDigits,
  withTexts,
} from '@/service/utils/unknownValues';

import { readBlocks } from './blockReader';
import type { BotMessageBlock } from './blocks';
import { currentUiChatMode, rememberChatVeltaMode, rememberChatVeltaModesFromHistory } from './chatMode';
import { type ChatHistoryItem, type ChatHistoryPage, type ChatMeta, normalizeChatTitle } from './historyRows';
import { readSkillCards, type SkillCard } from './skillCards';

export * from './historyRows';
export * from './skillCards';

export const botApi = new BotApi(getAppEnv(), createApiRequest(), 'velta');
botApi.readStreamCapabilities = CARD_STREAM_CAPABILITIES;

/** For calls in the background, whose failures are none of the person's business. */
const quietBotApi = new BotApi(getAppEnv(), createApiRequest({ skipErrorToast: true }), 'velta');
quietBotApi.readStreamCapabilities = CARD_STREAM_CAPABILITIES;

export const toolPresentationApi = new ToolPresentationApi(
  getAppEnv(),
  createApiRequest({ skipErrorToast: true }),
  true,
);

export const CHAT_HISTORY_PAGE_SIZE = 30;

/** Every failed read gives this very page, which tells it from an account without chats. */
export const FAILED_HISTORY_PAGE: ChatHistoryPage = Object.freeze({
  list: Object.freeze([]) as unknown as ChatHistoryItem[],
  nextCursor: null,
});

export interface ChatDetail {
  chatId: string;
  /** The title. */
  overview?: string;
  veltaMode?: ChatVeltaMode;
  /** Oldest first. Absent where the reply holds no list. */
  blocks?: BotMessageBlock[];
}

export interface BotMessageDefault {
  title?: string;
  subTitles?: string[];
  buttons?: unknown[];
}

interface ConversationShare {
  userId: string;
  title: string;
  chatId: string;
  /** The question's and the answer's. */
  blockIds: string[];
}

type Mode = ChatVeltaMode | null;

/** The mode as requests name it: only the Pro mode has a name there. */
export const currentVeltaMode = () => (currentUiChatMode() === 'pro' ? 'pro' : undefined);

export async function resolveVeltaMode(): Promise<'pro' | undefined> {
  await whenProKnown();
  return currentVeltaMode();
}

const requestLanguage = (locale?: AppLocale | null) => transferReqLanguage(locale ?? useLocaleStore.getState().locale);

const proField = (mode?: Mode) => (mode === 'pro' ? { veltaMode: mode } : undefined);

const refusal = (reply: ApiEnvelope, fallback: string) =>
  Object.assign(new Error(reply.message || fallback), { code: reply.code });

function requireSuccess(reply: ApiEnvelope, fallback: string): unknown {
  if (reply.code !== 200) throw refusal(reply, fallback);
  return reply.data;
}

function requireData<T>(reply: ApiEnvelope, fallback: string): T {
  const data = requireSuccess(reply, fallback);
  if (!data) throw refusal(reply, fallback);
  return data as T;
}

/** For what a screen can do without. The sign-out path deals with unauthorised replies. */
async function readOrNull<T>(what: string, read: () => Promise<T | null | undefined>): Promise<T | null> {
  try {
    return (await read()) ?? null;
  } catch (error) {
    if (!isUnauthorizedError(error)) console.error(`[chat] ${what} failed`, error);
    return null;
  }
}

/** Nothing for a row without an id. */
function readHistoryRow(row: Record<string, unknown>, listedMode?: 'pro'): ChatHistoryItem | undefined {
  if (typeof row.chatId !== 'string') return undefined;
  return {
    chatId: row.chatId,
    title: textOf(row.overview) || '…',
    time: numberOf(row.updateTime) || serverNow(),
    isPinned: Boolean(row.isPinned),
    pinnedAt: numberOf(row.pinnedAt) ?? null,
    veltaMode: listedMode ?? (row.veltaMode === 'pro' ? 'pro' : undefined),
  };
}

function requireChatMeta(reply: ApiEnvelope, fallback: string): Partial<ChatMeta> {
  const chat = requireSuccess(reply, fallback);
  if (!isRecord(chat)) throw refusal(reply, fallback);
  return {
    ...withTexts(chat, 'overview'),
    ...('pinnedAt' in chat && { pinnedAt: numberOf(chat.pinnedAt) ?? null }),
  };
}

/** Never rejects: see `FAILED_HISTORY_PAGE`. */
export async function getHistory(
  cursor?: string | null,
  limit: number = CHAT_HISTORY_PAGE_SIZE,
  { isQuiet = false } = {},
): Promise<ChatHistoryPage> {
  try {
    const mode = await resolveVeltaMode();
    const reply = await (isQuiet ? quietBotApi : botApi).getHistory(cursor, limit, mode);
    if (reply.code !== 200) return FAILED_HISTORY_PAGE;
    const list = recordsOf(reply.data).flatMap((row) => readHistoryRow(row, mode) ?? []);
    rememberChatVeltaModesFromHistory(list);
    return { list, nextCursor: textOrDigits(reply._meta?.next_cursor) ?? null };
  } catch {
    return FAILED_HISTORY_PAGE;
  }
}

/** `isQuiet` is for a caller that shows the failure itself, or tries again. */
export function getChatHistoryMessage(chatId: string, { isQuiet = false } = {}): Promise<ChatDetail | null> {
  const api = isQuiet ? quietBotApi : botApi;
  return readOrNull('reading a chat', async () => {
    const chat = requireSuccess(await api.getChatHistoryMessage(chatId), 'get chat failed') as ChatDetail | null;
    if (!chat) return null;
    const mode = chat.veltaMode === 'pro' ? 'pro' : 'normal';
    // The asked id may be an earlier id of the same chat.
    rememberChatVeltaMode(chatId, mode);
    rememberChatVeltaMode(chat.chatId, mode);
    return { ...chat, blocks: Array.isArray(chat.blocks) ? readBlocks(chat.blocks) : undefined };
  });
}

export async function updateChatTitle(chatId: string, title: string, mode?: Mode) {
  const overview = normalizeChatTitle(title);
  if (!overview) throw new Error('empty title');
  const reply = await botApi.updateChatTitle(chatId, { overview, ...proField(mode) });
  return requireChatMeta(reply, 'update chat title failed');
}

export const updateChatPin = async (chatId: string, isPinned: boolean, mode?: Mode) =>
  requireChatMeta(await botApi.updateChatPin(chatId, { isPinned, ...proField(mode) }), 'update chat pin failed');

export const deleteChat = async (chatId: string, mode?: Mode): Promise<unknown> =>
  requireData(await botApi.deleteChat(chatId, mode), 'delete chat failed');

/** For a deletion that failed: its reply may have been lost, or another device was faster. */
export async function isChatGone(chatId: string): Promise<boolean> {
  const codeOf = (reply?: Partial<ApiEnvelope>) => replyCode(reply?.code);
  return (await quietBotApi.getChatHistoryMessage(chatId).then(codeOf, codeOf)) === 404;
}

/** The reply as it came; only its code tells whether the rating was taken. */
export const likeOrDislike = (chatId: string, blockId: string, feedback: `${LikeOrDislikeType}`) =>
  botApi.likeOrDislike(chatId, blockId, feedback);

export const createShare = (share: ConversationShare) =>
  readOrNull('sharing', async () => (await botApi.createShare(share)).data);

export const getChatConfig = () =>
  readOrNull('reading the chat defaults', async () => (await botApi.getChatConfig()).data as BotMessageDefault | null);

export const getSuggestion = () =>
  readOrNull('reading suggestions', async () => {
    const { data } = await botApi.getSuggestion(requestLanguage());
    return Array.isArray(data) ? (data as unknown[]) : null;
  });

/** The service hears the app's language; the given locale picks among the texts that come back. */
export async function getSkillCards(locale?: AppLocale | null): Promise<SkillCard[]> {
  const language = requestLanguage(locale);
  return readSkillCards(requireSuccess(await botApi.getSkillCards(language), 'get skill cards failed'), language);
}

export async function batchGetMessages(ids: string, mode?: Mode, chatId?: string | null): Promise<BotMessageBlock[]> {
  const data = requireSuccess(await quietBotApi.batchGetMessages(ids, mode, chatId), 'batchGetMessages failed');
  return Array.isArray(data) ? readBlocks(data) : [];
}

export async function createNotificationEventsWsTicket(): Promise<NotificationWsTicket> {
  const failure = 'create notification ws ticket failed';
  const reply = await quietBotApi.createNotificationEventsWsTicket('pro');
  const ticket = requireData<NotificationWsTicket>(reply, failure);
  if (!ticket.ticket) throw refusal(reply, failure);
  return ticket;
}

export async function listNotificationEvents(cursor?: string | null): Promise<NotificationEventsPage> {
  const reply = await quietBotApi.listNotificationEvents({ veltaMode: 'pro', cursor });
  const data = requireData<Partial<NotificationEventsPage>>(reply, 'list notification events failed');
  return {
    events: Array.isArray(data.events) ? data.events : [],
    cursor: data.cursor ?? null,
    hasMore: Boolean(data.hasMore),
  };
}
