/*
 * Carries one dictation over a WebSocket: JSON messages and raw audio bytes go out, JSON events
 * come in. Where the platform's socket takes headers, the session connects straight to the
 * service; otherwise it uses a path on the page's own origin, with a query in place of the
 * headers. The caller sends start once the socket is open, waits for "ready", sends frames, then
 * end or cancel. Incoming data passes through receive, read and dispatch to the callbacks, and two
 * flags, canSendAudio and closed, decide what may still be sent.
 */
import type { AppLocale } from '@/i18n/appLocale';
import { useLocaleStore } from '@/i18n/localeStore';
import { socket } from '@/platform/socket';
import { type AppEnv, getVeltaUrl } from '@/service/appEnv';
import { buildHttpClientInfo, generateHeaders, platformHeader, transferReqLanguage } from '@/service/clientHeaders';
import { getOrCreateDeviceId } from '@/service/deviceId';
import { isRecord } from '@/service/utils/unknownValues';
import { getAuthCredentials } from '@/session/credentials';

import { voiceLog } from './voiceLog';

export const VOICE_INPUT_WS_PATH = '/model/api/v1/voice/input';
export const VOICE_ASR_WS_PATH = VOICE_INPUT_WS_PATH;
/** On the page's own origin, which adds the headers that a web page can't give a socket. */
export const BROWSER_VOICE_WS_PROXY_PATH = '/api/voice/ws';

interface VoiceStartFields {
  entry: string;
  conversation_id?: string;
  locale: AppLocale;
}
export type VoiceCancelReason = 'user_cancel' | 'background';
export type VoiceAsrClientMessage =
  | ({ type: 'start'; client_trace_id: string } & VoiceStartFields)
  | { type: 'end' }
  | { type: 'cancel'; reason: VoiceCancelReason };

/** "accepted", "ready", "partial", "processing", "done" or "error"; later services may add types. */
export interface VoiceAsrEvent {
  type?: string;
  trace_id?: string;
  /** The transcript so far. */
  raw_text?: string;
  final_text?: string;
  code?: string;
  /** Written for the person. */
  message?: string;
  max_duration_ms?: number;
  audio?: { frame_ms?: number };
}

type EventCallback = (event: VoiceAsrEvent) => void;

/**
 * onOpen and onClose follow the socket itself; the others get events from the service, and onError
 * also gets one made here when the socket fails.
 */
export interface VoiceAsrCallbacks {
  onOpen?: () => void;
  onClose?: () => void;
  onAccepted?: EventCallback;
  onReady?: EventCallback;
  onPartial?: EventCallback;
  onProcessing?: EventCallback;
  onDone?: EventCallback;
  onError?: EventCallback;
}

interface VoiceAsrWsOptions {
  env: AppEnv;
  token?: string;
  path?: string;
  headers?: Record<string, string>;
  /** Stands in for the headers where a socket takes none. */
  browserProxyQuery?: Record<string, string | undefined>;
  callbacks?: VoiceAsrCallbacks;
}

const baseUrl = (env: AppEnv) => getVeltaUrl(env).replace(/\/$/, '');

/**
 * Only the scheme changes: http becomes ws and https becomes wss, as the captured "s" is carried
 * over.
 */
export const getVoiceAsrWsUrl = (env: AppEnv, path = VOICE_INPUT_WS_PATH) =>
  `${baseUrl(env)}${path.startsWith('/') ? '' : '/'}${path}`.replace(/^http(s?):/, 'ws$1:');

/**
 * Unlike the socket address, this one gets no slash added, so the path must bring its own.
 */
export const getVoiceAsrHttpUrl = (env: AppEnv, path = VOICE_INPUT_WS_PATH) => baseUrl(env) + path;

export function buildBrowserVoiceProxyUrl(query: Record<string, string | undefined> = {}): string {
  const filled = Object.entries(query).filter((entry): entry is [string, string] => Boolean(entry[1]));
  const path = BROWSER_VOICE_WS_PROXY_PATH + (filled.length ? `?${new URLSearchParams(filled)}` : '');
  // A page on https may open only wss sockets, so the scheme follows the page. Where there is no
  // location, the path is returned alone.
  const page = (globalThis.window ?? globalThis).location;
  return page ? `${page.protocol === 'https:' ? 'wss' : 'ws'}://${page.host}${path}` : path;
}

export async function buildVoiceWsHeaders(region?: string): Promise<Record<string, string>> {
  const deviceId = await getOrCreateDeviceId();
  // Read after the wait for the device id, so a sign-in or sign-out during that wait is taken into
  // account.
  const { token, userId } = getAuthCredentials();
  const client = buildHttpClientInfo({
    language: transferReqLanguage(useLocaleStore.getState().locale),
    deviceId,
    token: token || undefined,
    userId: userId || undefined,
    region,
  });
  return {
    'Content-Type': 'application/json',
    // The service checks the signature against the path alone.
    ...generateHeaders(VOICE_INPUT_WS_PATH, 'GET', client),
    platform: platformHeader(),
  };
}

const TEXT_FIELDS = ['type', 'trace_id', 'raw_text', 'final_text', 'code', 'message'];

/** Throws for anything but a JSON object. Texts of another type count as missing. */
function parseEvent(text: string): VoiceAsrEvent {
  const value: unknown = JSON.parse(text);
  if (!isRecord(value)) throw new Error('not an event');
  return Object.fromEntries(
    Object.entries(value).filter(([name, field]) => typeof field === 'string' || !TEXT_FIELDS.includes(name)),
  );
}

/** One dictation on the wire: it opens at once and is not opened again. */
export class VoiceAsrWsSession {
  private readonly socket: WebSocket;
  private readonly callbacks: VoiceAsrCallbacks;
  /**
   * Set by "ready" and cleared by end, cancel, "done", "error", a socket failure and a close from
   * either side.
   */
  private canSendAudio = false;
  /**
   * Set only by close() here; a socket ended from the other side shows in readyState instead.
   */
  private closed = false;

  constructor({
    env,
    token,
    path = VOICE_INPUT_WS_PATH,
    headers,
    browserProxyQuery,
    callbacks = {},
  }: VoiceAsrWsOptions) {
    this.callbacks = callbacks;
    const viaProxy = !socket.takesHeaders;
    const url = viaProxy ? buildBrowserVoiceProxyUrl(browserProxyQuery) : getVoiceAsrWsUrl(env, path);
    voiceLog('ws connect', { env, path, url, viaProxy, hasToken: Boolean(token) });
    // The given headers come last, so an Authorization among them replaces the one made from the
    // token.
    this.socket = socket.open(url, { ...(token ? { Authorization: `Bearer ${token}` } : {}), ...headers });
    this.socket.onopen = () => {
      voiceLog('ws open');
      callbacks.onOpen?.();
    };
    this.socket.onmessage = ({ data }) => this.receive(data);
    this.socket.onerror = () => this.fail();
    // Runs for a close from either side, so onClose is called after close() too.
    this.socket.onclose = ({ code, reason }) => {
      voiceLog('ws close', { readyState: this.readyState, closed: this.closed, code, reason });
      this.canSendAudio = false;
      callbacks.onClose?.();
    };
  }

  get readyState() {
    return this.socket.readyState;
  }
  get isOpen() {
    // 1 is OPEN in the WebSocket standard.
    return this.readyState === 1;
  }
  get isReadyForAudio() {
    return this.canSendAudio && this.isOpen && !this.closed;
  }

  /**
   * False means that the data was dropped: nothing is queued for later. True means only that the
   * socket took it, not that it arrived.
   */
  send(data: string | Uint8Array<ArrayBuffer>): boolean {
    if (!this.isOpen || this.closed) {
      voiceLog('ws send skipped', { readyState: this.readyState, closed: this.closed });
      return false;
    }
    this.socket.send(data);
    return true;
  }

  sendStart(fields: VoiceStartFields): boolean {
    const client_trace_id = `client_${Date.now()}_${Math.random().toString(36).slice(2, 8)}`;
    const { entry, conversation_id, locale } = fields;
    voiceLog('ws send start', { client_trace_id, entry, conversation_id, locale });
    return this.sendMessage({ type: 'start', client_trace_id, ...fields });
  }

  /** Before "ready" and after the end the frame is lost. */
  sendAudioFrame(pcm: Uint8Array<ArrayBuffer>): boolean {
    return this.canSendAudio && this.send(pcm);
  }

  sendEnd(): boolean {
    // Cleared before the message goes out, so no frame can follow the end, even if the message
    // itself couldn't be sent.
    this.canSendAudio = false;
    const sent = this.sendMessage({ type: 'end' });
    voiceLog('ws send end', { sent, readyState: this.readyState });
    return sent;
  }

  sendCancel(reason: VoiceCancelReason): boolean {
    this.canSendAudio = false;
    voiceLog('ws send cancel', reason);
    return this.sendMessage({ type: 'cancel', reason });
  }

  close() {
    if (this.closed) return;
    // The flag goes up before the socket is closed, so an error raised by the closing is taken as
    // expected and isn't reported.
    this.closed = true;
    this.canSendAudio = false;
    this.socket.close();
  }

  private sendMessage(message: VoiceAsrClientMessage) {
    return this.send(JSON.stringify(message));
  }

  /**
   * Text and binary data lead to the same parsing. A Blob can be read only asynchronously, so its
   * event may be dispatched after one that arrived later as a string.
   */
  private receive(data: unknown) {
    const kind = typeof data;
    if (typeof data === 'string') this.read(data, kind);
    else if (data instanceof ArrayBuffer || ArrayBuffer.isView(data)) this.read(new TextDecoder().decode(data), kind);
    else if (typeof Blob !== 'undefined' && data instanceof Blob)
      void data.text().then((text) => this.read(text, kind));
    else voiceLog('ws message unsupported', kind);
  }

  private read(text: string, kind: string) {
    let event: VoiceAsrEvent;
    try {
      event = parseEvent(text);
    } catch {
      voiceLog('ws message parse failed', kind);
      return;
    }
    voiceLog('ws event', event.type, event.trace_id ?? '', { readyState: this.readyState });
    this.dispatch(event);
  }

  private dispatch(event: VoiceAsrEvent) {
    const { onAccepted, onReady, onPartial, onProcessing, onDone, onError } = this.callbacks;
    // The flag changes before the callback runs, so a caller may send the first frame from within
    // onReady. A "ready" that comes after close() opens nothing.
    if (event.type === 'ready') this.canSendAudio = !this.closed;
    if (event.type === 'done' || event.type === 'error') this.canSendAudio = false;
    const callbacks: Record<string, EventCallback | undefined> = {
      accepted: onAccepted,
      ready: onReady,
      partial: onPartial,
      processing: onProcessing,
      done: onDone,
      error: onError,
    };
    // The type comes from outside, and hasOwn keeps it to the names listed above: "toString" would
    // otherwise find the inherited function and call it.
    if (event.type && Object.hasOwn(callbacks, event.type)) callbacks[event.type]?.(event);
  }

  private fail() {
    voiceLog('ws error', { readyState: this.readyState, closed: this.closed });
    this.canSendAudio = false;
    // A socket failure reaches the caller in the shape of a service error, so one onError handles
    // both.
    if (this.closed) voiceLog('ws error ignored after client close');
    else this.callbacks.onError?.({ type: 'error', code: 'network_error', message: 'Voice websocket error' });
  }
}
