import { secureStore } from '@/platform/secureStore';

import { withTimeout } from '../withTimeout';

/** Secure storage of a phone that wakes up can hang; no operation waits for it longer than this. */
export const SECURE_OPERATION_LIMIT_MS = 8000;

/** An item that holds nothing but blanks counts as absent: a failed delete leaves the empty text. */
export async function readSecureItem(item: string): Promise<string | null> {
  return (await secureStore.getItem(item))?.trim() || null;
}

export const writeSecureItem = (item: string, value: string, label = `setSecureItem:${item}`) =>
  withTimeout(secureStore.setItem(item, value), SECURE_OPERATION_LIMIT_MS, label);

/** Never fails. What can't be deleted is at least emptied. */
export async function deleteSecureItem(
  item: string,
  label = `deleteSecureItem:${item}`,
  fallbackLabel = `clearSecureItem:${item}`,
) {
  try {
    await withTimeout(secureStore.deleteItem(item), SECURE_OPERATION_LIMIT_MS, label);
  } catch {
    await writeSecureItem(item, '', fallbackLabel).catch(() => undefined);
  }
}
