import { CARD_STREAM_CAPABILITIES } from '@/service/api/streamCapabilities';
import { getOrCreateDeviceId } from '@/service/deviceId';
import { playService } from '@/service/testService';
import { setAuthCredentials } from '@/session/credentials';

import { loadChatGray, resetChatGray } from '../chatGray';
import {
  abortChatBlock,
  buildResumeBlockStreamRequestSpec,
  buildSendMessageFirstRequestSpec,
  buildSendMessageRequestSpec,
  normalizeChatSsePayload,
  type StreamRequestSpec,
} from './streamProtocol';

beforeEach(() => {
  resetChatGray();
  setAuthCredentials({ token: 'token-42', userId: '42' });
});

test('only the first request waits for the device id', async () => {
  const waiting = buildSendMessageFirstRequestSpec('hello');
  expect(waiting).toBeInstanceOf(Promise);
  expect((await waiting).headers.deviceId).toBe('device-1');
  expect(buildSendMessageFirstRequestSpec('hello')).toMatchObject({ headers: { deviceId: 'device-1' } });
});

describe('a request', () => {
  beforeAll(() => getOrCreateDeviceId());

  test('for a question carries what the service needs, and nothing empty', () => {
    const plain = buildSendMessageFirstRequestSpec('hello') as StreamRequestSpec;
    expect(new URL(plain.url).pathname).toBe('/bot/api/chats');
    expect(plain.body).toEqual({
      message: 'hello',
      reasoningMode: true,
      appTimeZone: 'Europe/Berlin',
      shootTime: expect.any(Number),
      contextBlockIds: [],
    });
    expect(plain.headers).toMatchObject({
      'Content-Type': 'application/json',
      Accept: 'text/event-stream',
      Authorization: 'Bearer token-42',
      streamCapabilities: CARD_STREAM_CAPABILITIES,
    });

    const files = [{ attachmentId: 'att-1' }];
    const whole = buildSendMessageRequestSpec('c/1', 'hello', ['b0'], 'pro', false, 'b1', files) as StreamRequestSpec;
    expect(new URL(whole.url).pathname).toBe('/bot/api/chats/c%2F1/blocks');
    expect(whole.body).toMatchObject({
      reasoningMode: false,
      contextBlockIds: ['b0'],
      veltaMode: 'pro',
      stream: true,
      replaceBlockId: 'b1',
      attachments: files,
    });
  });

  test('that would lead to another endpoint is refused', () => {
    expect(() => buildSendMessageRequestSpec('..', 'hello')).toThrow('not an id');
  });

  test('announces the second form of tool steps for questions only', async () => {
    await loadChatGray('42', () => true);
    const question = buildSendMessageRequestSpec('c1', 'hello') as StreamRequestSpec;
    const resume = buildResumeBlockStreamRequestSpec('c1', 'b1') as StreamRequestSpec;
    expect(question.headers.streamCapabilities).toBe(`tool_presentation_v2,${CARD_STREAM_CAPABILITIES}`);
    expect(resume).toMatchObject({ method: 'GET', headers: { streamCapabilities: CARD_STREAM_CAPABILITIES } });
    expect(resume.body).toBeUndefined();
    expect(resume.headers).not.toHaveProperty('Content-Type');
  });
});

const announcesToolSteps = () => {
  const { headers } = buildSendMessageFirstRequestSpec('hello') as StreamRequestSpec;
  return headers.streamCapabilities!.startsWith('tool_presentation_v2');
};

test('the release flag is fetched once for each user and belongs to the last one', async () => {
  const answers: ((enabled: unknown) => void)[] = [];
  const fetcher = jest.fn(() => new Promise((resolve) => answers.push(resolve)));
  const loads = [loadChatGray('1', fetcher), loadChatGray(' 1 ', fetcher), loadChatGray('2', fetcher)];
  expect(fetcher).toHaveBeenCalledTimes(2);
  answers[0]!(true);
  answers[1]!('true');
  await Promise.all(loads);
  expect(announcesToolSteps()).toBe(false);
  await loadChatGray('2', fetcher);
  expect(fetcher).toHaveBeenCalledTimes(2);
});

test('a refused stop fails with the text of the service', async () => {
  const reply = (body: object) => playService(() => body);
  reply({ code: 200 });
  await expect(abortChatBlock('c1', 'b1')).resolves.toBeUndefined();
  reply({ code: 409, message: 'too late' });
  await expect(abortChatBlock('c1', 'b1')).rejects.toThrow('too late');
  reply({ code: 409 });
  await expect(abortChatBlock('c1', 'b1')).rejects.toThrow('abort failed');
});

const toolContent = { version: 1, items: [{ title: 'Search', detail: null }] };

test.each([
  ['text', null],
  [[{}], null],
  [{ object: 'phase', message: 'hidden' }, null],
  [
    { blockId: 'b1', deltaMessage: 'a', deltaReasoningContent: 'why', parts: null },
    { blockId: 'b1', deltaMessage: 'a', role: 'assistant', reasoningContent: '' },
  ],
  [
    { parts: [], deltaReasoningContent: 'why', error: null, message: 5 },
    { parts: [], deltaReasoningContent: 'why', role: 'assistant' },
  ],
  [
    { role: 'user', deltaToolContent: toolContent },
    { role: 'user', toolContent, reasoningContent: '' },
  ],
])('the event %j is read as %j', (event, expected) => {
  expect(normalizeChatSsePayload(event)).toEqual(expected);
});
