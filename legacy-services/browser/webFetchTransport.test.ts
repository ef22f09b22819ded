/*
 * Runs the transport against a fake `fetch` and compares what the callbacks hear, in order. Each
 * case gives the text of the stream and the blocks that the chat's history then returns, so that
 * normal ends, broken streams and recovery go through the same path. Fake timers skip the pauses
 * between recovery attempts.
 */
import type { BotMessageBlock } from '@/chat/engine/blocks';

import { createWebFetchTransport } from './webFetchTransport';

const event = (fields: object) => `data: ${JSON.stringify({ chatId: 'c1', ...fields })}\n`;
/**
 * `age` moves the block into the past: 60,000 ms puts it well before the 5000 ms margin that
 * recovery allows.
 */
const block = (status: BotMessageBlock['status'], age = 0): BotMessageBlock => ({
  role: 'assistant',
  status,
  message: 'whole',
  updateTime: Date.now() - age,
});
const recoverChat = jest.fn<Promise<BotMessageBlock>, []>();

/** Sends a question whose reply arrives in chunks of three bytes; gives what the callbacks hear. */
function ask(body: string, status = 200) {
  const bytes = new TextEncoder().encode(body);
  let at = 0;
  // `done` is worked out before `at` moves on, so the last bytes still arrive with `done` false.
  // The small chunks also cut characters: in the first case 黄 begins after 19 bytes, and the chunk
  // that ends at byte 21 holds two of its three.
  const read = async () => ({ done: at >= bytes.length, value: bytes.slice(at, (at += 3)) });
  globalThis.fetch = async () => ({ ok: status === 200, status, body: { getReader: () => ({ read }) } }) as Response;
  const build = () => ({ url: '/chats', headers: {}, connectTimeoutMs: 0, networkErrorMessage: '' });
  const transport = createWebFetchTransport({ buildFirstRequest: build, buildSendRequest: build, recoverChat });
  const heard: string[] = [];
  void transport.send(
    { message: 'hi', contextBlockIds: [] },
    {
      onMessage: ({ message }) => heard.push(String(message)),
      onComplete: (chatId) => heard.push(`complete ${chatId}`),
      onError: ({ message }) => heard.push(`error ${message}`),
    },
  );
  return { heard, transport };
}

beforeEach(() => {
  jest.useFakeTimers();
  recoverChat.mockReset();
});

const half = event({ message: 'half', status: 'running' });

test.each<[string, string, BotMessageBlock[], string[]]>([
  [
    'a whole answer',
    `: ping\n{"message":"黄金"}\r\n${event({ message: 'end', status: 'final' })}data:[DONE]\n${half}`,
    [],
    ['黄金', 'end', 'complete c1'],
  ],
  ['an answer that ends at the service', half, [block('running'), block('final')], ['half', 'whole', 'complete c1']],
  [
    'one that is still running',
    half + half.trim(),
    [block('running'), block('running'), block('running')],
    ['half', 'complete c1'],
  ],
  [
    'an error, with only an old answer in the chat',
    `${half}event: error\n`,
    [block('final', 60_000)],
    ['half', 'error 服务器返回错误事件'],
  ],
])('%s', async (_, body, reads, expected) => {
  for (const read of reads) recoverChat.mockResolvedValueOnce(read);
  const { heard } = ask(body);
  await jest.runAllTimersAsync();
  expect(heard).toEqual(expected);
  // The count shows that a finished answer needs no recovery and that a running one is asked for
  // three times, the default limit.
  expect(recoverChat).toHaveBeenCalledTimes(reads.length);
});

test('a refusal is an error, and a cancel is silence', async () => {
  const refused = ask('', 502);
  await jest.runAllTimersAsync();
  expect(refused.heard).toEqual(['error HTTP error! status: 502']);

  recoverChat.mockResolvedValueOnce(block('running')).mockResolvedValue(block('final'));
  const { heard, transport } = ask(half);
  // One second falls inside the two-second pause after the first attempt, so the cancel comes
  // before the finished block could be read.
  await jest.advanceTimersByTimeAsync(1000);
  transport.cancel?.();
  await jest.runAllTimersAsync();
  expect(heard).toEqual(['half']);
});
