import AsyncStorage from '@react-native-async-storage/async-storage';

import type { NotificationCursor } from '@/service/api/notificationProtocol';
import { notificationEventsCursorKey } from '@/session/storage/storageKeys';

import { notificationLog, notificationWarn } from './notificationLog';

/** Never rejects: without its cursor the stream only starts further back. */
async function withKey<T>(userId: string, access: (key: string) => Promise<T>): Promise<T | null> {
  const id = userId.trim();
  try {
    return id ? await access(notificationEventsCursorKey(id)) : null;
  } catch (error) {
    notificationWarn('cursor storage failed', error);
    return null;
  }
}

export async function getNotificationEventsCursor(userId: string): Promise<NotificationCursor | null> {
  const stored = await withKey(userId, (key) => AsyncStorage.getItem(key));
  return stored?.trim() || null;
}

export async function setNotificationEventsCursor(userId: string, cursor: NotificationCursor) {
  const text = cursor.trim();
  notificationLog('store cursor', text.length);
  if (text) await withKey(userId, (key) => AsyncStorage.setItem(key, text));
}

export async function clearNotificationEventsCursor(userId: string) {
  await withKey(userId, (key) => AsyncStorage.removeItem(key));
}
