import { type AppEnv, getVeltaUrl } from '../appEnv';
import { isRecord, parseJsonRecord, trimmedText } from '../utils/unknownValues';

export const VELTA_NOTIFICATION_PROTOCOL = 'velta-notification.v1';
export const VELTA_NOTIFICATION_APP_ID = '2';
export const NOTIFICATION_EVENTS_HTTP_PATH = '/bot/api/chats/notification-events';
export const NOTIFICATION_EVENTS_TICKET_PATH = `${NOTIFICATION_EVENTS_HTTP_PATH}/ws-ticket`;
export const NOTIFICATION_EVENTS_WS_PATH = `${NOTIFICATION_EVENTS_HTTP_PATH}/ws`;
export const BROWSER_NOTIFICATION_WS_PROXY_PATH = '/api/notification-events/ws';

/** A reply of a Pro chat is finished. */
export interface NotificationEvent {
  eventId: string;
  conversationId: string;
  blockId: string;
  createdAt?: string | number;
}

/** A place in the stream of a user's events. */
export type NotificationCursor = string;

/** Opens the stream once, for whoever has it: it belongs in no log. */
export interface NotificationWsTicket {
  ticket: string;
  protocol: string;
  expiresAt: number | string;
}

export interface NotificationEventsPage {
  events: unknown[];
  cursor: NotificationCursor | null;
  hasMore: boolean;
}

/** Only the type has been looked at; the members are as the service sent them. */
export type NotificationServerMessage =
  | { type: 'ready'; protocol?: unknown; heartbeatIntervalSec?: unknown }
  | { type: 'heartbeat'; ts?: unknown }
  | { type: 'error'; errorCode?: unknown; retryable?: unknown }
  | { type: 'sync_required'; cursor?: unknown }
  | { type: 'sync_complete'; cursor?: unknown; hasMore?: unknown }
  | { type: 'notification'; data?: unknown; cursor?: unknown };

interface SocketQuery {
  ticket: string;
  cursor?: NotificationCursor | null;
  conversationId?: string | null;
}

export const httpBaseToWsBase = (base: string) => base.replace(/^http(s?):\/\//, 'ws$1://');

export const getVeltaNotificationWsBaseUrl = (env: AppEnv) => httpBaseToWsBase(getVeltaUrl(env));

export const buildNotificationEventsWsQuery = ({ ticket, cursor, conversationId }: SocketQuery) =>
  new URLSearchParams({ ticket, ...(cursor && { cursor }), ...(conversationId && { conversationId }) }).toString();

export function buildNotificationEventsWsUrl({
  env,
  httpBaseUrl,
  ...query
}: SocketQuery & { env: AppEnv; httpBaseUrl?: string }) {
  const base = httpBaseToWsBase(httpBaseUrl ?? getVeltaUrl(env)).replace(/\/$/, '');
  return `${base}${NOTIFICATION_EVENTS_WS_PATH}?${buildNotificationEventsWsQuery(query)}`;
}

/** For a web page whose own origin passes the socket on. */
export function buildBrowserNotificationProxyUrl(query: SocketQuery): string {
  // The phone has a window too, but no location.
  const location = typeof window === 'undefined' ? undefined : window.location;
  if (!location?.host) throw new Error('buildBrowserNotificationProxyUrl is browser-only');
  const scheme = location.protocol === 'https:' ? 'wss:' : 'ws:';
  return `${scheme}//${location.host}${BROWSER_NOTIFICATION_WS_PROXY_PATH}?${buildNotificationEventsWsQuery(query)}`;
}

export const buildNotificationEventsWsHeaders = (extra?: Record<string, string>): Record<string, string> => ({
  appId: VELTA_NOTIFICATION_APP_ID,
  ...extra,
});

export function parseNotificationServerMessage(frame: string): NotificationServerMessage | null {
  const message = parseJsonRecord(frame);
  return message && 'type' in message ? (message as NotificationServerMessage) : null;
}

export const pickStringField = (record: Record<string, unknown>, keys: readonly string[]) =>
  keys.map((key) => trimmedText(record[key])).find(Boolean) ?? '';

/** Null for an event that lacks one of its ids. */
export function normalizeNotificationEvent(raw: unknown): NotificationEvent | null {
  if (!isRecord(raw)) return null;
  const eventId = pickStringField(raw, ['eventId', 'event_id']);
  if (!eventId) return normalizeNotificationEvent(raw.data);
  const conversationId = pickStringField(raw, ['conversationId', 'conversation_id', 'chatId', 'chat_id']);
  const blockId = pickStringField(raw, ['blockId', 'block_id']);
  if (!conversationId || !blockId) return null;
  const createdAt = raw.createdAt ?? raw.created_at;
  const hasTime = typeof createdAt === 'string' || typeof createdAt === 'number';
  return { eventId, conversationId, blockId, ...(hasTime && { createdAt }) };
}

export const pickNotificationEventCursor = (item: unknown): NotificationCursor | null =>
  (isRecord(item) && trimmedText(item.cursor)) || null;

function eventTime({ createdAt, eventId }: NotificationEvent): number {
  if (typeof createdAt === 'number' && Number.isFinite(createdAt)) return createdAt;
  if (typeof createdAt === 'string' && createdAt.trim()) {
    const parsed = Date.parse(createdAt);
    return Number.isNaN(parsed) ? Date.now() : parsed;
  }
  // The service's ids begin with the second in which they were made.
  return /^[0-9a-f]{24}$/i.test(eventId) ? Number.parseInt(eventId.slice(0, 8), 16) * 1000 : Date.now();
}

const asJsonEscape = (character: string) => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`;

/** The cursor just behind an event, for a last page that names none. */
export function synthesizeNotificationCursor(event: NotificationEvent): NotificationCursor {
  if (typeof btoa !== 'function') throw new Error('synthesizeNotificationCursor: no base64 encoder');
  return btoa(JSON.stringify({ ts: eventTime(event), id: event.eventId }).replace(/[^ -~]/g, asJsonEscape));
}

/** Reads a page in any of the spellings that the protocol allows. */
export function normalizeNotificationEventsListData(data: unknown): NotificationEventsPage {
  if (!isRecord(data)) return { events: Array.isArray(data) ? data : [], cursor: null, hasMore: false };
  return {
    events: [data.events, data.list, data.items].find(Array.isArray) ?? [],
    cursor: trimmedText(data.cursor ?? data.nextCursor ?? data.next_cursor) || null,
    hasMore: Boolean(data.hasMore ?? data.has_more),
  };
}
