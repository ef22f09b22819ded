import { createNotificationEventsWsTicket, listNotificationEvents } from '@/chat/engine/chatService';
import { buildNotificationEventsWsHeaders, buildNotificationEventsWsUrl } from '@/service/api/notificationProtocol';
import { getAppEnv } from '@/service/appEnv';
import { watchUser } from '@/session/authStore';
import { registerLogoutStep } from '@/session/logoutSteps';

import { applyNotificationEvent } from './applyNotificationEvent';
import {
  clearNotificationEventsCursor,
  getNotificationEventsCursor,
  setNotificationEventsCursor,
} from './notificationCursor';
import { NotificationEventsClient } from './NotificationEventsClient';
import { notificationLog, redactNotificationUrl } from './notificationLog';
import { createBrowserNotificationSocket } from './notificationSocket';
import { useNotificationStore } from './notificationStore';

let current: { userId: string; client: NotificationEventsClient } | undefined;

function createClient(userId: string) {
  const env = getAppEnv();
  // A stopped client still works off what it has queued, perhaps when the next user is here.
  const isSameUser = watchUser();
  return new NotificationEventsClient({
    userId,
    getCursor: getNotificationEventsCursor,
    setCursor: async (owner, cursor) => isSameUser() && setNotificationEventsCursor(owner, cursor),
    clearCursor: clearNotificationEventsCursor,
    createTicket: createNotificationEventsWsTicket,
    buildWsUrl: (ticket, cursor) => buildNotificationEventsWsUrl({ env, ticket, cursor }),
    listEvents: listNotificationEvents,
    connectSocket: (url, handlers) => {
      notificationLog('connect', redactNotificationUrl(url));
      return createBrowserNotificationSocket(url, handlers, { headers: buildNotificationEventsWsHeaders() });
    },
    onNotification: async (event) => isSameUser() && applyNotificationEvent(event),
    log: notificationLog,
  });
}

/** The app has one stream: that of another user ends here. */
export function startProNotificationEvents(userId: string) {
  const id = userId.trim();
  if (!id) return;
  if (current?.userId !== id) {
    stopProNotificationEvents();
    current = { userId: id, client: createClient(id) };
  }
  current.client.start();
}

export function stopProNotificationEvents() {
  current?.client.stop();
  current = undefined;
}

export const resumeProNotificationEvents = () => current?.client.resume();

export const isProNotificationEventsActive = () => current?.client.isStarted ?? false;

registerLogoutStep('notificationEvents', () => {
  stopProNotificationEvents();
  // Their cards lead to chats of the person who leaves.
  useNotificationStore.getState().clear();
});
registerLogoutStep('notificationCursor', (userId) => clearNotificationEventsCursor(userId ?? ''));
