import type { AttachmentRef } from '@/attachments/types';

import { type BotMessageBlock, isPendingBlockId, isTerminalBlockStatus } from './blocks';
import { createEventReader, eventData } from './eventReader';
import { type ChatSsePayload, normalizeChatSsePayload } from './ssePayload';

export interface ChatSendRequest {
  /** Absent for a chat that the service does not know yet. */
  chatId?: string;
  message: string;
  contextBlockIds: string[];
  replaceBlockId?: string;
  attachments?: AttachmentRef[];
}

export interface ChatResumeRequest {
  chatId: string;
  blockId: string;
  after?: string;
}

/** Any number of messages, then exactly one end: completed or failed. After a cancel, silence. */
export interface ChatStreamCallbacks {
  onMessage: (payload: ChatSsePayload) => void;
  onComplete: (chatId?: string) => void;
  onError: (error: Error) => void;
}

/** Carries one answer at a time. A started request resolves `send`; the answer arrives through the callbacks. */
export interface ChatTransport {
  send: (request: ChatSendRequest, callbacks: ChatStreamCallbacks) => Promise<void>;
  cancel?: () => void;
  resumeStream?: (request: ChatResumeRequest, callbacks: ChatStreamCallbacks) => Promise<void>;
}

export interface StreamRequestSpec {
  url: string;
  method?: string;
  headers: Record<string, string>;
  body?: Record<string, unknown>;
  /** How long the first bytes may take. */
  connectTimeoutMs: number;
  networkErrorMessage: string;
}

/** Ready at once, unless something that a request needs is read for the first time. */
export type StreamRequestSource = StreamRequestSpec | Promise<StreamRequestSpec>;

type QuestionArguments = [
  message: string,
  contextBlockIds: string[],
  replaceBlockId?: string,
  attachments?: AttachmentRef[],
];

export interface XhrTransportOptions {
  buildFirstRequest: (...question: QuestionArguments) => StreamRequestSource;
  buildSendRequest: (chatId: string, ...question: QuestionArguments) => StreamRequestSource;
  buildResumeRequest?: (chatId: string, blockId: string, after?: string) => StreamRequestSource;
  /** The newest block of the chat, from which a lost answer is recovered. */
  recoverChat?: (chatId: string) => Promise<BotMessageBlock | null | undefined>;
  recoverMaxAttempts?: number;
  recoverIntervalMs?: number;
  autoRetryCount?: number;
  autoRetryDelayMs?: number;
  streamIdleTimeoutMs?: number;
  /** The platform keeps the whole response in memory; from this length on, a new request takes over. */
  maxResponseTextChars?: number;
  onNetworkError?: (elapsedMs: number) => void;
  onRequestStart?: () => void;
}

export interface ChatSender {
  sendFirst: (
    message: string,
    callbacks: ChatStreamCallbacks,
    contextBlockIds: string[],
    replaceBlockId?: string,
    attachments?: AttachmentRef[],
  ) => Promise<void>;
  sendMessage: (
    chatId: string,
    message: string,
    callbacks: ChatStreamCallbacks,
    contextBlockIds: string[],
    replaceBlockId?: string,
    attachments?: AttachmentRef[],
  ) => Promise<void>;
  resumeStream?: (chatId: string, blockId: string, callbacks: ChatStreamCallbacks, after?: string) => Promise<void>;
}

export function createChatTransport(sender: ChatSender, cancel?: () => void): ChatTransport {
  const { resumeStream } = sender;
  return {
    send: ({ chatId, message, contextBlockIds, replaceBlockId, attachments }, callbacks) =>
      chatId
        ? sender.sendMessage(chatId, message, callbacks, contextBlockIds, replaceBlockId, attachments)
        : sender.sendFirst(message, callbacks, contextBlockIds, replaceBlockId, attachments),
    cancel,
    ...(resumeStream && {
      resumeStream: ({ chatId, blockId, after }: ChatResumeRequest, callbacks: ChatStreamCallbacks) =>
        resumeStream(chatId, blockId, callbacks, after),
    }),
  };
}

const nothingToClose = () => {};

const LOADING = 3;
const MAX_ROLLOVERS = 40;
/** The device's clock may run ahead of the service's by this much. */
const CLOCK_TOLERANCE_MS = 5000;

/** Browsers manage the connection themselves and refuse this header. */
const isRefusedHeader = (name: string) => name === 'Connection' && typeof document !== 'undefined';

/** One answer, over however many requests it takes. */
interface Answer {
  callbacks: ChatStreamCallbacks;
  chatId?: string;
  blockId?: string;
  /** The question that opens a new chat, while the request under way is the one that asks it. */
  firstQuestion?: QuestionArguments;
  retries: number;
  rollovers: number;
}

function parsePayload(data: string): ChatSsePayload | null {
  if (!data.startsWith('{') && !data.startsWith('[')) return null;
  try {
    return normalizeChatSsePayload(JSON.parse(data));
  } catch {
    return null;
  }
}

export function createXhrTransport(options: XhrTransportOptions): ChatTransport {
  const {
    buildFirstRequest,
    buildSendRequest,
    buildResumeRequest,
    recoverChat,
    recoverMaxAttempts = 3,
    recoverIntervalMs = 2000,
    autoRetryCount = 0,
    autoRetryDelayMs = 1500,
    streamIdleTimeoutMs = 120_000,
    maxResponseTextChars = 3 * 1024 * 1024,
  } = options;

  /** The only answer that may still act; none after a cancel. */
  let newest: Answer | undefined;
  let closeRequest = nothingToClose;

  async function begin(answer: Answer, build: () => StreamRequestSource) {
    const source = build();
    closeRequest();
    newest = answer;
    const spec = 'then' in source ? await source : source;
    if (newest === answer) open(answer, spec);
  }

  /** A further request of an answer under way. Nobody waits for it, so a failure to start ends the answer. */
  function continueLater(answer: Answer, delayMs: number, build: () => StreamRequestSource) {
    setTimeout(() => {
      if (newest !== answer) return;
      begin(answer, build).catch((error: unknown) => {
        if (newest === answer) answer.callbacks.onError(error instanceof Error ? error : new Error(String(error)));
      });
    }, delayMs);
  }

  function open(answer: Answer, spec: StreamRequestSpec) {
    const request = new XMLHttpRequest();
    const startedAt = Date.now();
    const readEvents = createEventReader();
    let consumed = 0;
    let awaitsFirstBytes = true;
    let isFinished = false;
    let connectTimer: ReturnType<typeof setTimeout> | undefined;
    let idleTimer: ReturnType<typeof setTimeout> | undefined;

    /** True for the first end of this request only. */
    function finish(): boolean {
      if (isFinished) return false;
      isFinished = true;
      clearTimeout(connectTimer);
      clearTimeout(idleTimer);
      if (closeRequest === close) closeRequest = nothingToClose;
      return true;
    }

    // An abort reports back before it returns: the request must count as finished by then.
    function close() {
      finish();
      try {
        request.abort();
      } catch {
        // It was not open.
      }
    }

    function complete() {
      if (finish()) answer.callbacks.onComplete(answer.chatId);
    }

    function fail() {
      if (!finish()) return;
      options.onNetworkError?.(Date.now() - startedAt);
      if (answer.chatId && recoverChat) void recover(answer, answer.chatId, spec, startedAt);
      else retry(answer, spec);
    }

    function failAndAbort() {
      fail();
      close();
    }

    function rollOver() {
      const { chatId, blockId } = answer;
      if (isFinished || !chatId || !blockId || !buildResumeRequest) return;
      answer.rollovers += 1;
      if (answer.rollovers > MAX_ROLLOVERS) return failAndAbort();
      close();
      answer.firstQuestion = undefined;
      continueLater(answer, 0, () => buildResumeRequest(chatId, blockId));
    }

    function handleEvent(event: string) {
      const data = eventData(event);
      if (data === '[DONE]') return complete();
      const payload = parsePayload(data);
      if (!payload) return;
      if (payload.chatId) answer.chatId = payload.chatId;
      if (payload.blockId && !isPendingBlockId(payload.blockId)) answer.blockId = payload.blockId;
      answer.callbacks.onMessage(payload);
    }

    function consume(isEnd = false) {
      if (isFinished) return;
      let text: string;
      try {
        text = request.responseText;
      } catch {
        return rollOver(); // The platform cannot hand out a text this long.
      }
      // Whether a carriage return stands alone shows only with the next character.
      const end = !isEnd && text.endsWith('\r') ? text.length - 1 : text.length;
      const piece = text.slice(consumed, end);
      consumed = Math.max(consumed, end);
      for (const event of readEvents(piece, isEnd)) {
        handleEvent(event);
        if (isFinished) return;
      }
      if (text.length >= maxResponseTextChars) rollOver();
    }

    function handleActivity(isProgress: boolean) {
      if (isFinished) return;
      const { readyState } = request;
      if (awaitsFirstBytes && readyState >= LOADING) {
        awaitsFirstBytes = false;
        clearTimeout(connectTimer);
      }
      if (!awaitsFirstBytes && (isProgress || readyState === LOADING)) {
        clearTimeout(idleTimer);
        idleTimer = setTimeout(failAndAbort, streamIdleTimeoutMs);
      }
      if (isProgress || readyState >= LOADING) consume();
    }

    function handleLoad() {
      if (request.status >= 200 && request.status < 300) {
        consume(true);
        complete();
      } else if (finish()) {
        answer.callbacks.onError(new Error(`HTTP error! status: ${request.status}`));
      }
    }

    closeRequest = close;
    options.onRequestStart?.();
    try {
      request.open(spec.method ?? 'POST', spec.url);
      for (const [name, value] of Object.entries(spec.headers)) {
        if (!isRefusedHeader(name)) request.setRequestHeader(name, value);
      }
      // The phone delivers partial text only to a request that has these before it is sent.
      request.onprogress = () => handleActivity(true);
      request.onreadystatechange = () => handleActivity(false);
      request.onload = handleLoad;
      request.onerror = fail;
      request.ontimeout = fail;
      request.onabort = fail;
      connectTimer = setTimeout(failAndAbort, spec.connectTimeoutMs);
      const hasBody = spec.body && spec.method !== 'GET' && spec.method !== 'HEAD';
      request.send(hasBody ? JSON.stringify(spec.body) : undefined);
    } catch (error) {
      finish();
      throw error;
    }
  }

  /** Looks in the chat for an answer whose connection was lost, and waits while the service still writes it. */
  async function recover(answer: Answer, chatId: string, spec: StreamRequestSpec, startedAt: number, fetchNumber = 1) {
    let block: BotMessageBlock | null | undefined;
    try {
      block = await recoverChat?.(chatId);
    } catch {
      block = undefined;
    }
    if (newest !== answer) return;

    const changedAt = block?.updateTime ?? block?.createTime ?? 0;
    const isThisAnswer = !answer.blockId || !block?.blockId || block.blockId === answer.blockId;
    if (block && isThisAnswer && changedAt >= startedAt - CLOCK_TOLERANCE_MS) {
      if (isTerminalBlockStatus(block.status)) {
        answer.callbacks.onMessage(block);
        if (newest === answer) answer.callbacks.onComplete(chatId);
        return;
      }
      if (block.status && fetchNumber < recoverMaxAttempts) {
        setTimeout(() => {
          if (newest === answer) void recover(answer, chatId, spec, startedAt, fetchNumber + 1);
        }, recoverIntervalMs);
        return;
      }
    }
    retry(answer, spec);
  }

  /** Sends the question again. */
  function retry(answer: Answer, spec: StreamRequestSpec) {
    if (newest !== answer) return;
    if (answer.retries >= autoRetryCount) {
      answer.callbacks.onError(new Error(spec.networkErrorMessage));
      return;
    }
    continueLater(answer, autoRetryDelayMs, () => {
      answer.retries += 1;
      answer.rollovers = 0;
      answer.blockId = undefined;
      const { chatId, firstQuestion } = answer;
      if (!chatId || !firstQuestion) return spec;
      // The service has opened the new chat already; the same request would open a second one.
      answer.firstQuestion = undefined;
      return buildSendRequest(chatId, ...firstQuestion);
    });
  }

  return createChatTransport(
    {
      sendFirst: (message, callbacks, contextBlockIds, replaceBlockId, attachments) => {
        const firstQuestion: QuestionArguments = [message, contextBlockIds, replaceBlockId, attachments];
        const answer = { callbacks, firstQuestion, retries: 0, rollovers: 0 };
        return begin(answer, () => buildFirstRequest(...firstQuestion));
      },
      sendMessage: (chatId, message, callbacks, contextBlockIds, replaceBlockId, attachments) =>
        begin({ callbacks, chatId, retries: 0, rollovers: 0 }, () =>
          buildSendRequest(chatId, message, contextBlockIds, replaceBlockId, attachments),
        ),
      resumeStream: buildResumeRequest
        ? (chatId, blockId, callbacks, after) =>
            begin({ callbacks, chatId, blockId, retries: 0, rollovers: 0 }, () =>
              buildResumeRequest(chatId, blockId, after),
            )
        : undefined,
    },
    () => {
      newest = undefined;
      closeRequest();
    },
  );
}
