import { randomUUID } from 'node:crypto';

import type { WebSocket } from 'ws';

import { data, done, failure } from '../replies';
import type { ServiceParts } from '../serviceParts';
import { accountData, callingUser, PRO_USER } from './accounts';
import { type Chat, chatData } from './chat/chatData';
import { PRO_CHAT, PRO_FOLLOW_UP } from './chat/startChats';

const PATH = '/bot/api/chats/notification-events';
const PROTOCOL = 'velta-notification.v1';
const HEARTBEAT_SEC = 30;
const TICKET_LIFE_MS = 60_000;
const PAGE_SIZE = 50;
const FOLLOW_UP_DELAY_MS = 4000;
const REFUSED = 1008;

interface Announcement {
  userId: string;
  event: { eventId: string; conversationId: string; blockId: string; createdAt: string };
  cursor: string;
}

const notificationData = () => ({
  /** Unused tickets, with their users. */
  tickets: new Map<string, string>(),
  sockets: new Map<WebSocket, string>(),
  announcements: [] as Announcement[],
  hasFollowedUp: false,
});

const frameOf = ({ event, cursor }: Announcement) => JSON.stringify({ type: 'notification', data: event, cursor });

/** Finished Pro replies, announced over a socket and in a list. */
export function notifications({ routes, state }: ServiceParts) {
  const accounts = state.part(accountData);
  const chats = state.part(chatData);
  const known = state.part(notificationData);

  /** Nothing for a cursor that the service has not given out. */
  function announcedAfter(userId: string, cursor: string | null) {
    const own = known().announcements.filter((announcement) => announcement.userId === userId);
    const index = own.findIndex((announcement) => announcement.cursor === cursor);
    return cursor && index < 0 ? undefined : own.slice(index + 1);
  }

  function finishReply(chat: Chat, message: string) {
    const { chatId, userId } = chat;
    const [blockId, time] = [chats().newId(), Date.now()];
    chat.blocks.push({
      blockId,
      chatId,
      role: 'assistant',
      status: 'final',
      message,
      createTime: time,
      updateTime: time,
    });
    chat.updateTime = time;

    const { announcements, sockets } = known();
    const event = {
      eventId: chats().newId(),
      conversationId: chatId,
      blockId,
      createdAt: new Date(time).toISOString(),
    };
    const announcement = { userId, event, cursor: `c-${announcements.length + 1}` };
    announcements.push(announcement);
    sockets.forEach((listener, socket) => listener === userId && socket.send(frameOf(announcement)));
    return event;
  }

  /** Lets whoever tries the app with the Pro account see a notice. */
  function followUp() {
    const chat = chats().chats.get(PRO_CHAT.chatId);
    if (!chat || known().hasFollowedUp) return;
    known().hasFollowedUp = true;
    finishReply(chat, PRO_FOLLOW_UP);
  }

  routes.signed(`POST ${PATH}/ws-ticket`, ({ headers }) => {
    const ticket = randomUUID();
    known().tickets.set(ticket, callingUser(accounts(), headers).userId);
    return data({ ticket, protocol: PROTOCOL, expiresAt: Date.now() + TICKET_LIFE_MS });
  });

  routes.signed(`GET ${PATH}`, ({ headers, query }) => {
    const waiting = announcedAfter(callingUser(accounts(), headers).userId, query.get('cursor'));
    if (!waiting) return failure(400, 'Unknown cursor');
    const events = waiting.slice(0, PAGE_SIZE).map(({ event, cursor }) => ({ ...event, cursor }));
    return data({ events, cursor: events.at(-1)?.cursor ?? null, hasMore: waiting.length > PAGE_SIZE });
  });

  routes.socket(`${PATH}/ws`, ({ socket, query }) => {
    const { tickets, sockets } = known();
    const ticket = query.get('ticket') ?? '';
    const userId = tickets.get(ticket);
    tickets.delete(ticket);
    const cursor = query.get('cursor');
    const missed = userId && announcedAfter(userId, cursor);
    if (!userId || !missed) return socket.close(REFUSED);

    const send = (message: object) => socket.send(JSON.stringify(message));
    send({ type: 'ready', protocol: PROTOCOL, heartbeatIntervalSec: HEARTBEAT_SEC });
    if (cursor) missed.forEach((announcement) => socket.send(frameOf(announcement)));
    sockets.set(socket, userId);
    const heartbeat = setInterval(() => send({ type: 'heartbeat', ts: Date.now() }), HEARTBEAT_SEC * 1000);
    const followUpTimer = userId === PRO_USER.userId ? setTimeout(followUp, FOLLOW_UP_DELAY_MS) : undefined;
    socket.on('close', () => {
      sockets.delete(socket);
      clearInterval(heartbeat);
      clearTimeout(followUpTimer);
    });
  });

  // Sends the body as a frame to every socket; {"close": 1008} closes them.
  routes.open('POST /_local/notify', ({ body }) => {
    for (const socket of known().sockets.keys()) {
      if (typeof body.close === 'number') socket.close(body.close);
      else socket.send(JSON.stringify(body));
    }
    return done();
  });

  // Adds a finished reply, {chatId, message}, to a chat and announces it.
  routes.open('POST /_local/reply', ({ body }) => {
    const chat = chats().chats.get(String(body.chatId));
    return chat ? data(finishReply(chat, String(body.message))) : failure(404, `There is no chat ${body.chatId}`);
  });
}
