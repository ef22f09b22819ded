import AsyncStorage from '@react-native-async-storage/async-storage';

import { parseJsonRecord, textOf } from '@/service/utils/unknownValues';

const KEY = '@velta_native/push_registration';

/** For whom the push service has this phone; an empty user id stands for nobody. */
export interface PushRegistration {
  token: string;
  userId: string;
}

export async function loadPushRegistration(): Promise<PushRegistration | null> {
  const { token, userId } = parseJsonRecord(await AsyncStorage.getItem(KEY)) ?? {};
  return textOf(token) ? { token: textOf(token), userId: textOf(userId) } : null;
}

export const savePushRegistration = (registration: PushRegistration) =>
  AsyncStorage.setItem(KEY, JSON.stringify(registration)).catch((error: unknown) =>
    console.warn('[push] registration not kept', error),
  );
