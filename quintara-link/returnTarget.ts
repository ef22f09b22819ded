import AsyncStorage from '@react-native-async-storage/async-storage';
import type { Href } from 'expo-router';

import { chatSessionHref } from '@/chat/engine/chatIds';
import { parseJsonRecord } from '@/service/utils/unknownValues';
import { registerLogoutStep } from '@/session/logoutSteps';

/** Where a link flow began, and leads back to. */
export type QuintaraAuthReturnTo = { source: 'account' } | { source: 'chat'; chatId?: string };

export const DEFAULT_RETURN_TO: QuintaraAuthReturnTo = { source: 'account' };

/** Stored too, for a callback that arrives after the app was ended. */
const STORAGE_KEY = 'quintara_auth_return_to';

let pending: QuintaraAuthReturnTo | undefined;

export function returnToHref(target: QuintaraAuthReturnTo): Href {
  if (target.source !== 'chat') return '/(settings)/account';
  return target.chatId ? (chatSessionHref(target.chatId) as Href) : '/(tabs)/home';
}

export function setPendingQuintaraAuthReturnTo(target: QuintaraAuthReturnTo) {
  pending = target;
  AsyncStorage.setItem(STORAGE_KEY, JSON.stringify(target)).catch(() => {});
}

export function clearPendingQuintaraAuthReturnTo() {
  pending = undefined;
  AsyncStorage.removeItem(STORAGE_KEY).catch(() => {});
}

export async function readPersistedReturnTo(): Promise<QuintaraAuthReturnTo | undefined> {
  const { source, chatId } = parseJsonRecord(await AsyncStorage.getItem(STORAGE_KEY).catch(() => null)) ?? {};
  if (source === 'chat') return typeof chatId === 'string' ? { source, chatId } : { source };
  return source === 'account' ? { source } : undefined;
}

export function consumePendingQuintaraAuthReturnTo(): QuintaraAuthReturnTo {
  const target = pending ?? DEFAULT_RETURN_TO;
  clearPendingQuintaraAuthReturnTo();
  return target;
}

export async function consumePendingQuintaraAuthReturnToAsync(): Promise<QuintaraAuthReturnTo> {
  pending ??= await readPersistedReturnTo();
  return consumePendingQuintaraAuthReturnTo();
}

registerLogoutStep('quintaraReturnTarget', clearPendingQuintaraAuthReturnTo);
