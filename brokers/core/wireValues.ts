import { isRecord } from '@/service/utils/unknownValues';

export type WireRecord = Record<string, unknown>;

export const text = (value: unknown) => (typeof value === 'string' ? value : '');

/** Ids and amounts stay texts, also where the service sends a number. */
export const textOrNumber = (value: unknown) => (typeof value === 'number' ? String(value) : text(value));

export const optionalText = (value: unknown) => textOrNumber(value) || undefined;

export const fields = (value: unknown): WireRecord => (isRecord(value) ? value : {});

export const records = (value: unknown): WireRecord[] => (Array.isArray(value) ? value.filter(isRecord) : []);

/** A reply without its list is a failure: it must not read as "there is nothing". */
export function requiredRecords(reply: WireRecord, name: string): WireRecord[] {
  if (!Array.isArray(reply[name])) throw new Error(`the broker reply has no ${name}`);
  return records(reply[name]);
}
