import { type BackgroundDelivery, type DeliveredNotification, push } from '@/platform/push';
import { isRecord, parseJsonRecord } from '@/service/utils/unknownValues';
import { useAuthStore } from '@/session/authStore';
import { loadLastKnownUserId } from '@/session/storage/installSession';

import { loadPushRegistration } from './pushRegistration';

export const IMPORTANT_CHANNEL = 'important';

/** Payloads without an id of their own share this one, so each replaces the one before. */
const SHARED_IDENTIFIER = 'quintara-custom-push';

/** The text of a push that carries only data; it travels as JSON in the data field "custom". */
export interface CustomPushPayload {
  msgId?: string;
  title?: string;
  subtitle?: string;
  content?: string;
}

const textOf = (value: unknown) =>
  (typeof value === 'string' || typeof value === 'number' ? String(value) : '') || undefined;

/** Nothing unless there is a title or a content to show. */
function readPayload(custom: unknown): CustomPushPayload | undefined {
  const { msgId, title, subtitle, content } = parseJsonRecord(custom) ?? {};
  const payload = { msgId: textOf(msgId), title: textOf(title), subtitle: textOf(subtitle), content: textOf(content) };
  return payload.title || payload.content ? payload : undefined;
}

/** Until the service has heard of a sign-out, it goes on sending what is meant for whoever has left. */
async function isForFormerUser() {
  const registration = await loadPushRegistration().catch(() => null);
  if (!registration?.userId) return false;
  // A push that starts the closed app finds no session loaded.
  return registration.userId !== (useAuthStore.getState().userId ?? (await loadLastKnownUserId()));
}

const isBlank = ({ title, body }: DeliveredNotification) => !title && !body;

async function presentCustomNotification(
  { msgId = SHARED_IDENTIFIER, title, subtitle, content }: CustomPushPayload,
  data: Record<string, unknown>,
) {
  if (await isForFormerUser()) return;
  try {
    await push.present({
      identifier: msgId,
      channelId: IMPORTANT_CHANNEL,
      title,
      ...(subtitle && { subtitle }),
      body: content,
      data,
    });
  } catch (error) {
    console.warn('[push] presentCustomNotification failed', error);
  }
}

/** Turns a push that carries only data into a local notification. False for any other notification. */
export async function presentIfDataOnly(notification: DeliveredNotification): Promise<boolean> {
  const data = notification.data ?? {};
  const payload = isBlank(notification) && readPayload(data.custom);
  if (payload) await presentCustomNotification(payload, data);
  return Boolean(payload);
}

/** Some phones show a push that carries only data as a notification without any text. */
async function removeBlankNotifications() {
  const blanks = (await push.presented()).filter((shown) => isBlank(shown) && typeof shown.data?.custom === 'string');
  await Promise.all(blanks.map(({ identifier }) => push.dismiss(identifier)));
}

export async function presentBackgroundDelivery({ data: message, error }: BackgroundDelivery) {
  // A tap needs nothing from here, and the system shows a push with a notification part itself.
  if (error || !isRecord(message) || 'actionIdentifier' in message || message.notification) return;
  const data = isRecord(message.data) ? message.data : message;
  const payload = readPayload(typeof data.custom === 'string' ? data.custom : parseJsonRecord(data.dataString)?.custom);
  if (!payload) return;
  await presentCustomNotification(payload, data);
  await removeBlankNotifications().catch(() => undefined);
}
