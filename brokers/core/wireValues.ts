import { hasFailureCode } from '@/service/apiErrors';
import { isRecord, recordsOf, textOrDigits } from '@/service/utils/unknownValues';

export type WireRecord = Record<string, unknown>;

/** Ids and amounts stay texts, also where the service sends a number. */
export const textOrNumber = (value: unknown) => textOrDigits(value) ?? '';

export const optionalText = (value: unknown) => textOrNumber(value) || undefined;

export const fields = (value: unknown): WireRecord => (isRecord(value) ? value : {});

/** The reply to a change may be empty. A failure code or a text, such as a network's sign-in page, confirms nothing. */
export function confirmedFields(reply: unknown): WireRecord {
  if (hasFailureCode(reply)) {
    const { code } = reply;
    throw Object.assign(new Error(`the broker reply has the code ${String(code)}`), { code });
  }
  if (typeof reply === 'string' && reply.trim()) throw new Error('the broker reply is no record');
  return fields(reply);
}

/** A reply without its list is a failure: it must not read as "there is nothing". */
export function requiredRecords(reply: WireRecord, name: string): WireRecord[] {
  if (!Array.isArray(reply[name])) throw new Error(`the broker reply has no ${name}`);
  return recordsOf(reply[name]);
}
