import { isRecord } from '@/service/utils/unknownValues';

import { type IncomingBlock, normalizeToolContent } from './blocks';

/** One event of an answer stream: the fields of the answer's block that it changes. */
export type ChatSsePayload = IncomingBlock;

const TEXT_FIELDS: ReadonlySet<string> = new Set<keyof ChatSsePayload>([
  'blockId',
  'chatId',
  'message',
  'deltaMessage',
  'reasoningContent',
  'deltaReasoningContent',
  'error',
  'errorCode',
]);

/** Reads one parsed event. Phase events and whatever is no record have no effect. */
export function normalizeChatSsePayload(value: unknown): ChatSsePayload | null {
  if (!isRecord(value)) return null;
  if (value.object === 'phase') return null;

  const fields: Record<string, unknown> = {};
  for (const [name, field] of Object.entries(value)) {
    if (typeof field === 'string' || !TEXT_FIELDS.has(name)) fields[name] = field;
  }
  const payload = fields as unknown as ChatSsePayload;
  payload.role ||= 'assistant';

  const toolContent = payload.toolContent ?? payload.deltaToolContent;
  if (toolContent) payload.toolContent = normalizeToolContent(toolContent);
  if ('deltaToolContent' in payload) delete payload.deltaToolContent;

  // Reasoning counts only where the event carries the parts it belongs to.
  if (!Array.isArray(payload.parts)) {
    if ('parts' in payload) delete payload.parts;
    if ('deltaReasoningContent' in payload) delete payload.deltaReasoningContent;
    payload.reasoningContent = '';
  }
  return payload;
}
