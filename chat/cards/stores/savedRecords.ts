import { textStore } from '@/platform/textStore';
import { parseJsonRecord } from '@/service/utils/unknownValues';

/** The entries saved under a name; those of another shape are dropped. */
export function readSavedRecord<Value>(name: string, isValue: (value: unknown) => value is Value) {
  const entries = Object.entries(parseJsonRecord(textStore.getItem(name)) ?? {});
  return Object.fromEntries(entries.filter((entry): entry is [string, Value] => isValue(entry[1])));
}

export const saveRecord = (name: string, record: Record<string, unknown>) =>
  textStore.setItem(name, JSON.stringify(record));
