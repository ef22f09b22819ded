import { HotCardApi } from '@/service/api/HotCardApi';
import { getAppEnv } from '@/service/appEnv';
import { createApiRequest } from '@/service/request';
import { isUnauthorizedError } from '@/service/unauthorized';
import { isRecord } from '@/service/utils/unknownValues';
import { getAuthCredentials } from '@/session/credentials';

/** One card of the daily brief. */
export interface FeedCard {
  /** Its place in the service's answer, counted from 0: unique within one list only. */
  id: number;
  /** The label of its kind. */
  card_type?: string;
  tag?: string;
  /** From a button's label to its prompt, in the order of the buttons. */
  ask_prompt: Record<string, string>;
  actions: Record<string, string>;
  symbol: string[];
  title: string;
  /** Figures stand between two pairs of asterisks. */
  content: string;
  /** Milliseconds since 1970, or a date text. */
  card_time?: number | string;
  card_form?: string;
  /** Only handed on to analytics. */
  event_types?: unknown;
}

// The section tells of a failure itself, and only when it has no cards to show.
const hotCardApi = new HotCardApi(getAppEnv(), createApiRequest({ skipErrorToast: true }));

const isText = (value: unknown) => typeof value === 'string';
const textOf = (value: unknown) => (isText(value) ? value : undefined);

function readButtons(buttons: unknown): Record<string, string> {
  const entries = Object.entries(isRecord(buttons) ? buttons : {});
  return Object.fromEntries(entries.filter((entry): entry is [string, string] => isText(entry[1])));
}

export function mapFeedCards(records: readonly unknown[]): FeedCard[] {
  return records.flatMap((record, id) => {
    if (!isRecord(record)) return [];
    return {
      id,
      card_type: textOf(record.card_type),
      tag: textOf(record.tag),
      ask_prompt: readButtons(record.ask_prompt),
      actions: readButtons(record.actions),
      symbol: Array.isArray(record.symbol) ? record.symbol.filter(isText) : [],
      title: textOf(record.title) ?? '',
      content: textOf(record.content) ?? '',
      card_time: typeof record.card_time === 'number' ? record.card_time : textOf(record.card_time),
      card_form: textOf(record.card_form),
      event_types: record.event_types ?? undefined,
    };
  });
}

export const isFeedCardApiSuccess = (code: unknown) => code === 200 || code === 0;

export async function fetchFeedCards(): Promise<FeedCard[]> {
  if (!getAuthCredentials()?.userId) throw new Error('Cannot fetch feed cards without auth credentials');
  try {
    const reply = await hotCardApi.getFeedCards();
    const { code, message, data } = isRecord(reply) ? reply : {};
    if (!isFeedCardApiSuccess(code)) throw new Error(textOf(message) || 'Failed to fetch feed cards');
    if (!Array.isArray(data)) throw new Error('Invalid feed cards response');
    return mapFeedCards(data);
  } catch (error) {
    if (!isUnauthorizedError(error)) {
      const { message, name } = error instanceof Error ? error : { message: String(error), name: typeof error };
      console.warn('[feedCard] getFeedCards error', { message, name, error });
    }
    throw error;
  }
}
