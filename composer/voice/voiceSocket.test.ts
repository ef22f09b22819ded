/*
 * Checks the voice socket's addresses, signed headers and message rules without a network. A fake
 * socket takes the place of the global one, and a session opens its socket in its constructor, so
 * TestSocket.last is read only after a session is made. The callbacks write to one shared list,
 * whose order shows what reached the caller.
 */
import { expectedSignature } from '@/local-service/signature';
import { setAuthCredentials } from '@/session/credentials';

import { TestSocket } from './testSocket';
import {
  buildBrowserVoiceProxyUrl,
  buildVoiceWsHeaders,
  getVoiceAsrHttpUrl,
  getVoiceAsrWsUrl,
  type VoiceAsrCallbacks,
  VoiceAsrWsSession,
} from './voiceSocket';

// This base ends in a slash, so joining it to a path that starts with one would give two if the
// slash weren't cut off.
jest.mock('expo-constants', () => ({
  __esModule: true,
  default: { expoConfig: { extra: { apiUrl: 'https://api.velta.test/' } } },
}));

const events: unknown[] = [];
/**
 * A call without an event leaves a list of one, so onOpen can be told from a callback that was
 * given something.
 */
const note = (name: keyof VoiceAsrCallbacks) => (event?: unknown) => void events.push(event ? [name, event] : [name]);
const callbacks: VoiceAsrCallbacks = {
  onOpen: note('onOpen'),
  onReady: note('onReady'),
  onPartial: note('onPartial'),
  onDone: note('onDone'),
  onError: note('onError'),
  onClose: note('onClose'),
};

beforeEach(() => {
  events.length = 0;
  jest.spyOn(console, 'info').mockImplementation();
  globalThis.WebSocket = TestSocket as unknown as typeof WebSocket;
});

test('the address joins base and path with one slash and speaks the socket scheme', () => {
  expect(getVoiceAsrWsUrl('production')).toBe('wss://api.velta.test/model/api/v1/voice/input');
  expect(getVoiceAsrWsUrl('production', 'other')).toBe('wss://api.velta.test/other');
  expect(getVoiceAsrHttpUrl('production')).toBe('https://api.velta.test/model/api/v1/voice/input');
  // The empty region is dropped, and the space becomes a plus. No page location exists here, so
  // the result stays a relative path.
  expect(buildBrowserVoiceProxyUrl({ language: 'en', region: '', deviceId: 'a b' })).toBe(
    '/api/voice/ws?language=en&deviceId=a+b',
  );
});

/** What the service expects of the request that opens the socket. */
function signatureFor(headers: Record<string, string>) {
  const received = Object.fromEntries(Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]));
  return expectedSignature('GET', '/model/api/v1/voice/input', received, '');
}

test('the opening headers are signed for the path alone', async () => {
  setAuthCredentials({ token: null, userId: null });
  const signedOut = await buildVoiceWsHeaders('US');
  expect(signedOut).not.toHaveProperty('Authorization');
  expect(signedOut.Signature).toBe(signatureFor(signedOut));

  setAuthCredentials({ token: 'token-42', userId: '42' });
  const headers = await buildVoiceWsHeaders('US');
  expect(headers.Signature).toBe(signatureFor(headers));
  // Object.keys follows insertion order, so this also pins the order in which the headers are put
  // together.
  expect(Object.keys(headers)).toEqual([
    'Content-Type',
    'appId',
    'appVersion',
    'deviceId',
    'platformType',
    'osVersion',
    'language',
    'region',
    'Authorization',
    'Signature',
    'platform',
  ]);
});

test('audio leaves only between "ready" and "end"', () => {
  // The token alone would give "Bearer t", but the given headers are spread after it and win.
  const session = new VoiceAsrWsSession({
    env: 'production',
    token: 't',
    headers: { Authorization: 'Bearer newer' },
    callbacks,
  });
  const socket = TestSocket.last;
  const frame = new Uint8Array(640);
  expect(socket.options).toEqual({ headers: { Authorization: 'Bearer newer' } });
  // Refused and not queued: the list of what was sent, checked below, holds only the later start.
  expect(session.sendStart({ entry: 'chat_input', locale: 'en' })).toBe(false);

  socket.accept();
  session.sendStart({ entry: 'chat_input', conversation_id: undefined, locale: 'zh-Hans' });
  expect(session.sendAudioFrame(frame)).toBe(false);
  // Bytes rather than a string, so this goes through the decoding branch as well.
  socket.onmessage?.({ data: new TextEncoder().encode('{"type":"ready"}') });
  expect(session.sendAudioFrame(frame)).toBe(true);
  expect(session.sendEnd()).toBe(true);
  expect(session.sendAudioFrame(frame)).toBe(false);

  expect(socket.sent).toEqual([
    {
      type: 'start',
      client_trace_id: expect.stringMatching(/^client_\d+_[0-9a-z]{0,6}$/),
      entry: 'chat_input',
      locale: 'zh-Hans',
    },
    frame,
    { type: 'end' },
  ]);
});

test('what is no event of the protocol reaches nobody', () => {
  const session = new VoiceAsrWsSession({ env: 'production', callbacks });
  const socket = TestSocket.last;
  expect(socket.options).toBeUndefined();
  socket.accept();
  // In turn: no JSON, no object, no type, a name that objects inherit, and a type that has no
  // callback.
  for (const data of ['hello', 'null', '{}', '{"type":"toString"}', '{"type":"later"}']) socket.onmessage?.({ data });
  socket.say({ type: 'partial', raw_text: 5 });
  socket.onerror?.();
  session.close();
  // A second close does nothing, and the error after it is kept from the caller; the socket's own
  // end still reports onClose.
  session.close();
  socket.onerror?.();
  socket.end();
  expect(events).toEqual([
    ['onOpen'],
    ['onPartial', { type: 'partial' }],
    ['onError', { type: 'error', code: 'network_error', message: 'Voice websocket error' }],
    ['onClose'],
  ]);
  expect(session.sendCancel('background')).toBe(false);
});
