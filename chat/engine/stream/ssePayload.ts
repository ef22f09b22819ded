import { isRecord } from '@/service/utils/unknownValues';

import { readBlock } from '../blockReader';
import { type IncomingBlock, normalizeToolContent } from '../blocks';

/** One event of an answer stream: the fields of the answer's block that it changes. */
export type ChatSsePayload = IncomingBlock;

/** Reads one parsed event. Phase events and whatever is no record have no effect. */
export function normalizeChatSsePayload(value: unknown): ChatSsePayload | null {
  if (!isRecord(value)) return null;
  if (value.object === 'phase') return null;

  const payload = { ...readBlock(value)! };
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
