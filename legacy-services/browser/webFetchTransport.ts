/*
 * Sends a chat request with `fetch`, reads the reply line by line and passes each payload to the
 * callbacks. `openStream` makes the request, `readPayloads` cuts the text into payloads, and
 * `runRequest` decides how the run ends. If the stream fails or stops before a finished answer,
 * `recoverAnswer` looks for it in the chat's history. One abort controller belongs to each run; a
 * new run cancels the one before, and an aborted run calls nothing more.
 */
import { type BotMessageBlock, isTerminalBlockStatus } from '@/chat/engine/blocks';
import { normalizeChatSsePayload } from '@/chat/engine/stream/ssePayload';
import {
  type ChatStreamCallbacks,
  type ChatTransport,
  createChatTransport,
  type StreamRequestSource,
  type StreamRequestSpec,
  type XhrTransportOptions,
} from '@/chat/engine/stream/streamTransport';
import { parseJson } from '@/service/utils/unknownValues';

export type WebFetchTransportOptions = Pick<
  XhrTransportOptions,
  'buildFirstRequest' | 'buildSendRequest' | 'buildResumeRequest' | 'recoverMaxAttempts' | 'recoverIntervalMs'
> & {
  /** The newest block of the chat. */
  recoverChat?: (chatId: string) => Promise<BotMessageBlock | null | undefined>;
};

/**
 * One `data:` prefix is already gone when these are compared, so the second entry matches a line
 * whose prefix was sent twice.
 */
const END_MARKERS = ['[DONE]', 'data: [DONE]'];
const ERROR_EVENT = 'event: error';
/** The service's clock may be behind the browser's by this much. */
const RECENCY_MARGIN_MS = 5000;

async function openStream({ url, method: given, headers, body }: StreamRequestSpec, signal: AbortSignal) {
  const method = (given || 'POST').toUpperCase();
  // `fetch` throws when a GET or HEAD request has a body, so one is left out for them.
  const hasBody = method !== 'GET' && method !== 'HEAD' && body !== undefined && body !== null;
  const reply = await fetch(url, { method, headers, signal, body: hasBody ? JSON.stringify(body) : undefined });
  if (!reply.ok) throw new Error(`HTTP error! status: ${reply.status}`);
  const reader = reply.body?.getReader();
  if (!reader) throw new Error('无法获取响应流');
  return reader;
}

/** The text that a line carries; nothing for a line that has none. */
function payloadOf(line: string): string | undefined {
  if (line.startsWith('data: ')) return line.slice('data: '.length);
  if (line.startsWith('data:')) return line.slice('data:'.length).trimStart();
  if (line === ERROR_EVENT) throw new Error('服务器返回错误事件');
  return undefined;
}

/** Hands over each payload up to the end marker. A last line without its line end is dropped. */
async function readPayloads(reader: ReadableStreamDefaultReader<Uint8Array>, take: (text: string) => void) {
  const decoder = new TextDecoder();
  let begun = '';
  for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) {
    // With `stream: true` the decoder holds back the bytes of a character that is cut by the
    // chunk's end and joins them to the next chunk.
    const lines = (begun + decoder.decode(chunk.value, { stream: true })).split('\n');
    // The last piece has no line end yet and waits for the next chunk; it is empty when the chunk
    // ended with one.
    begun = lines.pop()!;
    for (const line of lines.map((text) => text.trim())) {
      const payload = payloadOf(line);
      if (payload !== undefined && END_MARKERS.includes(payload)) return;
      // A bare JSON line counts as a payload even without a prefix, while lines such as `: ping`
      // are passed over.
      if (payload !== undefined || /^[{[]/.test(line)) take(payload ?? line);
    }
  }
}

/** Ends early when the signal is aborted. */
const pause = (ms: number, signal: AbortSignal) =>
  new Promise<void>((resolve) => {
    // Both the timer and an abort end here, and each way clears the other, so no listener is left
    // on the signal between attempts.
    const end = () => {
      clearTimeout(timer);
      signal.removeEventListener('abort', end);
      resolve();
    };
    const timer = setTimeout(end, ms);
    signal.addEventListener('abort', end);
  });

/**
 * A payload without a role counts as the assistant's.
 */
const isFinishedAnswer = ({ role, status }: Pick<Partial<BotMessageBlock>, 'role' | 'status'>) =>
  role !== 'user' && isTerminalBlockStatus(status);

/** The answer that the chat's history holds for a run, once it is finished. */
async function recoverAnswer(
  { recoverChat, recoverMaxAttempts = 3, recoverIntervalMs = 2000 }: WebFetchTransportOptions,
  chatId: string,
  startedAt: number,
  signal: AbortSignal,
): Promise<BotMessageBlock | undefined> {
  if (!recoverChat || !chatId) return undefined;
  for (let attempt = 1; attempt <= recoverMaxAttempts && !signal.aborted; attempt += 1) {
    let block;
    try {
      block = await recoverChat(chatId);
    } catch {
      // A failed read ends the recovery; it does not use up another attempt.
      return undefined;
    }
    if (!block || block.role === 'user' || signal.aborted) return undefined;
    // Keeps an earlier answer from passing as this one. For a run started at 100,000, a block from
    // 95,000 on is accepted; a block with no time counts as 0 and is refused.
    if ((block.updateTime ?? block.createTime ?? 0) < startedAt - RECENCY_MARGIN_MS) return undefined;
    if (isFinishedAnswer(block)) return block;
    if (attempt < recoverMaxAttempts) await pause(recoverIntervalMs, signal);
  }
  return undefined;
}

async function runRequest(
  options: WebFetchTransportOptions,
  request: StreamRequestSpec,
  callbacks: ChatStreamCallbacks,
  signal: AbortSignal,
) {
  const startedAt = Date.now();
  let chatId = '';
  let isAnswered = false;
  let failure: Error | undefined;

  function emit(text: string) {
    const payload = normalizeChatSsePayload(parseJson(text));
    if (!payload || signal.aborted) return;
    // Payloads may leave out the chat id, so the last one seen is kept for recovery and for
    // `onComplete`.
    chatId = payload.chatId || chatId;
    isAnswered ||= isFinishedAnswer(payload);
    callbacks.onMessage(payload);
  }

  try {
    await readPayloads(await openStream(request, signal), emit);
  } catch (error) {
    failure = error as Error;
    if (failure?.name === 'AbortError') return;
  }

  // A failure leads to recovery even after a finished answer has arrived.
  const recovered = isAnswered && !failure ? undefined : await recoverAnswer(options, chatId, startedAt, signal);
  if (recovered && !signal.aborted) callbacks.onMessage(recovered);
  if (signal.aborted) return;
  // A recovered answer outweighs the failure. A stream that ended without an error completes even
  // if no finished answer was found.
  if (failure && !recovered) callbacks.onError(failure);
  else callbacks.onComplete(chatId);
}

/** Reads answers through a browser's streaming `fetch`. A send resolves when its answer has ended, however it did. */
export function createWebFetchTransport(options: WebFetchTransportOptions): ChatTransport {
  const { buildFirstRequest, buildSendRequest, buildResumeRequest } = options;
  let running: AbortController | undefined;

  function cancel() {
    try {
      running?.abort();
    } catch {
      // Whoever cancels wants to hear no more of this request.
    }
  }

  async function run(source: StreamRequestSource, callbacks: ChatStreamCallbacks) {
    cancel();
    // The controller exists before the request is awaited, so a cancel also counts while the
    // request is still being built.
    const controller = (running = new AbortController());
    try {
      await runRequest(options, source instanceof Promise ? await source : source, callbacks, controller.signal);
    } finally {
      // A newer run may have put its own controller here, and clearing that would leave it beyond
      // the reach of `cancel`.
      if (running === controller) running = undefined;
    }
  }

  return createChatTransport(
    {
      sendFirst: async (message, callbacks, ...rest) => run(buildFirstRequest(message, ...rest), callbacks),
      sendMessage: async (chatId, message, callbacks, ...rest) =>
        run(buildSendRequest(chatId, message, ...rest), callbacks),
      resumeStream:
        buildResumeRequest &&
        (async (chatId, blockId, callbacks, after) => run(buildResumeRequest(chatId, blockId, after), callbacks)),
    },
    cancel,
  );
}
