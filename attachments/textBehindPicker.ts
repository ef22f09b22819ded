import AsyncStorage from '@react-native-async-storage/async-storage';

import { parseJsonRecord, textOf } from '@/service/utils/unknownValues';
import { getAuthCredentials } from '@/session/credentials';

/** Android may end the app behind a picker. What stands in the composer waits here for the next start. */
const STORAGE_KEY = '@velta_native/text_behind_picker';

export function keepTextBehindPicker(text: string) {
  const { userId } = getAuthCredentials();
  AsyncStorage.setItem(STORAGE_KEY, JSON.stringify({ userId, text })).catch(() => undefined);
}

export const forgetTextBehindPicker = () => AsyncStorage.removeItem(STORAGE_KEY).catch(() => undefined);

/** The text that the process before this one has left; nothing unless this person was picking files for a question. */
export async function takeTextBehindPicker(): Promise<string | undefined> {
  const kept = parseJsonRecord(await AsyncStorage.getItem(STORAGE_KEY).catch(() => null));
  if (!kept) return undefined;
  await forgetTextBehindPicker();
  return textOf(kept.userId) === getAuthCredentials().userId ? textOf(kept.text) : undefined;
}
