import { isRecord, recordsOf, textOrDigits } from '@/service/utils/unknownValues';

export type WireRecord = Record<string, unknown>;

/** Ids and amounts stay texts, also where the service sends a number. */
export const textOrNumber = (value: unknown) => textOrDigits(value) ?? '';

export const optionalText = (value: unknown) => textOrNumber(value) || undefined;

export const fields = (value: unknown): WireRecord => (isRecord(value) ? value : {});

/** The reply to a change may be empty. A text, such as the sign-in page of a network, confirms nothing. */
export function confirmedFields(reply: unknown): WireRecord {
  if (typeof reply === 'string' && reply.trim()) throw new Error('the broker reply is no record');
  return fields(reply);
}

/** A reply without its list is a failure: it must not read as "there is nothing". */
export function requiredRecords(reply: WireRecord, name: string): WireRecord[] {
  if (!Array.isArray(reply[name])) throw new Error(`the broker reply has no ${name}`);
  return recordsOf(reply[name]);
}
