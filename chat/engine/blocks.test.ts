import {
  applyCancelToPending,
  applyFailureToPending,
  type BotMessageBlock,
  coerceThinkMs,
  createUserAndPendingBlocks,
  finalizePendingOnComplete,
  findRunningAssistantBlock,
  type IncomingBlock,
  mergeIncomingBlock,
  mergeStreamedText,
  normalizeToolContent,
  normalizeToolContentDetail,
  reduceIncomingBlock,
  resolveAssistantMessageText,
} from './blocks';

const SENT_AT = 1_000_000;
const answer = (fields: Partial<BotMessageBlock> = {}): BotMessageBlock => ({ role: 'assistant', ...fields });
const question: BotMessageBlock = { role: 'user', blockId: 'q1', message: 'How is gold?' };
const event = (fields: Partial<IncomingBlock>): IncomingBlock => ({ role: 'assistant', ...fields });

beforeEach(() => jest.useFakeTimers({ now: SENT_AT }));
afterEach(() => jest.useRealTimers());

function conversation() {
  const { userMessage, pendingMessage } = createUserAndPendingBlocks('', 'How is gold?', SENT_AT, 'q1', []);
  return [userMessage, pendingMessage];
}

test('an answer takes over its placeholder and grows; its question stays the same object', () => {
  const start = conversation();
  expect(start[0]).not.toHaveProperty('attachments');
  expect(start[1]).toMatchObject({ blockId: 'pending-q1', status: 'pending', message: '' });

  const events = [
    event({ blockId: ' b1 ', status: 'running', deltaMessage: 'Gold ' }),
    event({ blockId: 'b1', deltaMessage: 'rose' }),
    event({ blockId: 'b1', message: 'Gold rose.' }),
    event({ blockId: 'b1', message: 'Go', deltaMessage: ' It may fall.' }),
  ];
  const list = events.reduce(reduceIncomingBlock, start);
  expect(list[0]).toBe(start[0]);
  expect(list[1]).toMatchObject({ blockId: 'b1', createTime: SENT_AT, message: 'Gold rose. It may fall.' });
  expect(list[1]).not.toHaveProperty('deltaMessage');
  expect(start[1]).toMatchObject({ blockId: 'pending-q1', message: '' });
});

test('the answer to a repeated question does not continue the first one', () => {
  const list = [question, answer({ blockId: 'b1', chatId: 'c1', createTime: 5, status: 'running', message: 'Gold r' })];
  const [, next] = reduceIncomingBlock(list, event({ blockId: 'b2', deltaMessage: 'Gold' }));
  expect(next).toMatchObject({ blockId: 'b2', chatId: 'c1', createTime: 5, message: 'Gold' });
});

test('an event for an earlier answer retires the placeholder behind it', () => {
  const list = [question, answer({ blockId: 'b1', status: 'final', message: 'Gold' }), ...conversation()];
  expect(
    reduceIncomingBlock(list, event({ blockId: 'b1', deltaMessage: ' rose' })).map((block) => block.message),
  ).toEqual(['How is gold?', 'Gold rose', 'How is gold?']);
});

test('a block behind a finished answer is appended, with its first piece of text', () => {
  const list = [question, answer({ blockId: 'b1', status: 'final' })];
  const next = reduceIncomingBlock(list, event({ blockId: 'b2', deltaMessage: 'New' }));
  expect(next[2]).toMatchObject({ blockId: 'b2', message: 'New' });
  expect(reduceIncomingBlock(next, event({ blockId: 'b2', deltaMessage: 's' }))[2]!.message).toBe('News');

  const busy = event({ status: 'aborted', errorCode: 'PRO_BUSY' });
  expect(reduceIncomingBlock(list, busy).at(-1)).toMatchObject({ thinkMs: 1000, errorCode: 'PRO_BUSY' });
});

test.each([
  ['old', undefined, undefined, 'old'],
  ['old', 'newer', undefined, 'newer'],
  ['Hello', 'He', '!', 'Hello!'],
  ['Hello', 'Hello you', '!', 'Hello you'],
  [undefined, undefined, 'Hi', 'Hi'],
])('text %j, then whole %j and delta %j, is %j', (previous, full, delta, expected) => {
  expect(mergeStreamedText(previous, full, delta)).toBe(expected);
});

describe('thinking time', () => {
  test.each([
    [12, 12_000],
    [1500, 1500],
    [0, undefined],
    [-5, undefined],
    ['7', undefined],
  ])('%j from the service counts as %j ms', (value, expected) => expect(coerceThinkMs(value)).toBe(expected));

  test.each([
    [4200, 4200],
    [400, 1000],
  ])('an answer that begins after %i ms has thought for %i ms, whatever follows', (elapsed, expected) => {
    jest.setSystemTime(SENT_AT + elapsed);
    const first = reduceIncomingBlock(conversation(), event({ blockId: 'b1', deltaMessage: 'Gold' }));
    jest.setSystemTime(SENT_AT + 60_000);
    const [, last] = reduceIncomingBlock(first, event({ blockId: 'b1', deltaMessage: ' rose' }));
    expect(last!.thinkMs).toBe(expected);
  });

  test('a stop keeps the seconds of the service and stores its own time as milliseconds', () => {
    const list = [answer({ thinkMs: 12 }), answer({ createTime: SENT_AT - 400 }), answer({ status: 'final' })];
    const stopped = applyCancelToPending(list);
    expect(stopped.map(({ thinkMs }) => thinkMs)).toEqual([12, 1000, undefined]);
    expect(stopped[0]).toMatchObject({ status: 'aborted', errorCode: 'aborted:user' });
    expect(stopped[2]).toBe(list[2]);
  });
});

test('of two versions the first start, the latest end and the first phase win', () => {
  const previous = answer({ processStartTime: 10, processEndTime: 20, thinkingPhase: { step: 'a' }, thinkMs: 3000 });
  const parts = [{ type: 'text' as const, text: 'Gold' }];
  const merged = mergeIncomingBlock(
    { ...previous, parts },
    event({ processStartTime: 5, processEndTime: 0, answerEndTime: 30, thinkingPhase: { step: 'b' }, thinkMs: 2500 }),
  );
  expect(merged).toMatchObject({ processStartTime: 10, processEndTime: 20, answerEndTime: 30, thinkMs: 3000, parts });
  expect(merged.thinkingPhase).toEqual({ step: 'a' });
  expect(mergeIncomingBlock(merged, event({ parts: null })).parts).toBeNull();
});

test('an answer without text ends with the failure text, one with text keeps it', () => {
  const list = [question, answer({ message: '' }), answer({ message: '', parts: [{ type: 'text', text: 'Gold' }] })];
  expect(finalizePendingOnComplete(list, 'failed').map(({ message }) => message)).toEqual([
    'How is gold?',
    'failed',
    '',
  ]);
  expect(applyFailureToPending(list)[2]).toMatchObject({ status: 'final', message: '[发送消息失败]' });
  expect(finalizePendingOnComplete([question], 'failed')).toEqual([question]);
});

test.each([
  [{ message: ' Gold ', parts: [{ type: 'text' as const, text: 'other' }] }, ' Gold '],
  [{ message: ' ', parts: ['one \n', ' ', 'two'].map((text) => ({ type: 'text' as const, text })) }, 'one\ntwo'],
  [{ message: ' ', parts: [] }, ' '],
  [{}, ''],
])('the answer text of %j', (block, expected) => expect(resolveAssistantMessageText(block)).toBe(expected));

test('only the newest answer can be running', () => {
  const running = answer({ status: 'running', blockId: 'b1' });
  expect(findRunningAssistantBlock([running, question, answer({ status: 'running' })])).toBe(running);
  expect(findRunningAssistantBlock([running, question, answer({ status: 'final' })])).toBeUndefined();
});

test('tool content from the service is reduced to what can be shown', () => {
  const nested = { sources: [{ sources: [{ url: 'a' }, { title: 'b', summary: 's' }] }, { title: '' }, 'text'] };
  expect(normalizeToolContentDetail(nested)).toEqual({
    sources: [
      { title: '', url: 'a' },
      { title: 'b', url: '', summary: 's' },
    ],
  });
  expect([{ summary: 's', other: 1 }, { sources: [] }, 'text'].map(normalizeToolContentDetail)).toEqual([
    { summary: 's' },
    null,
    null,
  ]);
  const unread = { version: 2 } as never;
  expect(normalizeToolContent(unread)).toBe(unread);
  expect(normalizeToolContent({ items: [], extra: 1 } as never)).toEqual({ version: 1, items: [] });
});
