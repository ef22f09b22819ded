import type { BotMessageBlock, BotMessagePart } from '../blocks';
import { resolveMessageRounds } from './messageRounds';
import { formatDurationText, mergeSpans } from './spans';
import { resolveThinkingCard } from './thinkingCard';
import { loadToolPresentation, resolveToolEntry, type ToolPresentationConfig } from './toolPresentationState';
import {
  ensureMarkdownHardLineBreaks,
  reasoningPanelStorageKey,
  resolveThinkingVisibility,
  resolveToolProcessViewItems,
  toolProcessItemStorageKey,
} from './toolProcess';

const answer = (fields: Partial<BotMessageBlock>): BotMessageBlock => ({ role: 'assistant', ...fields });
const text = (value: string, startTime?: number): BotMessagePart => ({ type: 'text', text: value, startTime });
const thinking = (value: string): BotMessagePart => ({ type: 'thinking', text: value });
const tool = (toolName: string, fields: Partial<BotMessagePart> = {}): BotMessagePart => ({
  type: 'tool',
  toolName,
  status: 'done',
  ...fields,
});

const searchTitles = { running: 'Searching', done: 'Searched', error: 'Search failed' };
const config: ToolPresentationConfig = {
  tools: {
    hidden: { visible: false },
    web_search: {
      catalog: searchTitles,
      catalogKey: 'search',
      carousel: { type: 'static', items: ['Reading', { text: 'x' }, ' '] as string[] },
    },
    news_search: { catalog: { running: 'a', done: 'b', error: 'c' }, catalogKey: 'search' },
  },
};
const warn = jest.spyOn(console, 'warn').mockImplementation(() => {});

beforeEach(async () => {
  await loadToolPresentation(async () => config);
});

describe('the rounds of an answer', () => {
  const parts = [thinking('first'), tool('quote'), text('One.\n'), tool('hidden'), thinking('second'), text('Two.')];

  test('each hold their own notes, steps and text', () => {
    const rounds = resolveMessageRounds(answer({ parts, message: 'One.\n\nTwo.' }), true);
    expect(rounds).toMatchObject([
      { id: 'r0', thinking: 'first', tools: [{ id: 'r0:1:quote', title: 'quote' }], text: 'One.\n', isRunning: false },
      { id: 'r1', thinking: 'second', tools: [], text: 'Two.', isRunning: true },
    ]);
  });

  test.each([
    ['One.', ['One.', '']],
    ['One.\n\nTw', ['One.\n', 'Tw']],
    ['One.   Two.', ['One.', 'Two.']],
    ['One?\nTwo.', ['One', '?\nTwo.']],
  ])('split the revealed text %j', (message, expected) => {
    expect(resolveMessageRounds(answer({ parts, message })).map((round) => round.text)).toEqual(expected);
  });

  test('show consecutive calls of one group as one step', () => {
    const source = (url: string) => ({ title: url, url });
    const calls = [
      tool('web_search', { toolCallId: '1', startTime: 10, endTime: 20, detail: { sources: [source('a')] } }),
      tool('news_search', { toolCallId: '2', startTime: 15, detail: { sources: [source('a'), source('b')] } }),
      tool('web_search', { toolCallId: '2', status: 'error', startTime: 15, endTime: 40 }),
      tool('web_search', { toolCallId: '3', detail: { summary: ' five rows ' } }),
      thinking('again'),
      tool('web_search', { status: 'running' }),
    ];
    const [round] = resolveMessageRounds(answer({ parts: calls, createTime: 5 }));
    expect(round!.tools).toEqual([
      {
        id: 'r0:0:search',
        toolName: 'web_search',
        status: 'done',
        title: 'Searched',
        carousel: ['Reading'],
        startTime: 10,
        endTime: 40,
        sources: [source('a'), source('b')],
        summary: 'five rows',
      },
      { id: 'r0:2:search', toolName: 'web_search', status: 'running', title: 'Searching', carousel: ['Reading'] },
    ]);
    expect(round).toMatchObject({ isRunning: true, span: { startTime: 5 } });
  });

  test.each([
    ['first\nsecond\nthird', ['first', 'second', 'third']],
    ['something else', ['first', 'second']],
  ])('take up the reasoning %j beyond their notes', (reasoningContent, expected) => {
    const rounds = resolveMessageRounds(answer({ parts, message: 'One.\nTwo.', reasoningContent }));
    expect(rounds.map((round) => round.thinking)).toEqual(expected);
  });

  test('are one for an older answer', () => {
    const block = answer({ message: 'Gold', reasoningContent: 'look\n\nthink', createTime: 5, thinkMs: 7 });
    expect(resolveMessageRounds(block)).toMatchObject([
      { items: [{ kind: 'tools', id: 'g0' }], text: 'Gold', span: { startTime: 5 }, thinkMs: 7 },
    ]);
    expect(resolveMessageRounds(answer({}))).toEqual([]);
  });
});

describe('tool steps', () => {
  const titles = (block: Partial<BotMessageBlock>) =>
    resolveToolProcessViewItems(answer(block)).map(({ id, title }) => `${id} ${title}`);

  test.each<[string, Partial<BotMessageBlock>, string[]]>([
    ['parts alone', { parts: [text('hi')], reasoningContent: 'old' }, []],
    [
      'parts, a repeated call in its first place',
      { parts: [tool('a', { toolCallId: '1' }), tool('hidden'), tool('b'), tool('c', { toolCallId: '1' })] },
      ['1 c', 'tool-1 b'],
    ],
    ['older steps', { toolContent: { version: 1, items: [{ title: ' ' }, { title: 'Search' }] } }, ['tool-1 Search']],
    ['still older reasoning', { reasoningContent: 'look\r\n \nthink' }, ['legacy-0 look', 'legacy-1 think']],
    [
      'the oldest trail',
      { thinkingTrail: [{ step: 'plan' }, { detail: ' read ' }] },
      ['legacy-0 plan', 'legacy-1 read'],
    ],
  ])('come from %s', (_case, block, expected) => expect(titles(block)).toEqual(expected));

  test('a tool that the service does not describe goes by its own name, and is reported once', () => {
    expect([resolveToolEntry('constructor'), resolveToolEntry('constructor'), resolveToolEntry(' ')]).toEqual([
      undefined,
      undefined,
      undefined,
    ]);
    expect(warn).toHaveBeenCalledTimes(1);
  });
});

test.each([
  [{ message: ' ' }, true, { showThinkingUi: true, thinkingFrozenSec: undefined }],
  [{ message: 'Gold', thinkMs: 12_500 }, true, { showThinkingUi: false, thinkingFrozenSec: 12 }],
  [{ processStartTime: 5, processEndTime: 0 }, false, { showThinkingUi: true }],
  [{ processStartTime: 5, processEndTime: 9, thinkMs: 7 }, false, { showThinkingUi: false, thinkingFrozenSec: 7 }],
])('the last answer %j, busy %j, shows %j', (block, isBusy, expected) => {
  expect(resolveThinkingVisibility({ message: answer(block), isLastBlock: true, isBusy })).toMatchObject(expected);
});

test('what a person has opened is remembered while the answer changes its id', () => {
  expect([toolProcessItemStorageKey('pending-1', 't1', 5), toolProcessItemStorageKey('b1', 't1')]).toEqual([
    't5:t1',
    'b1:t1',
  ]);
  expect([reasoningPanelStorageKey('b1', 5), reasoningPanelStorageKey('b1', 5, 'r0')]).toEqual([
    'reasoning-panel:t5',
    'reasoning-panel:t5:r0',
  ]);
});

test('single line breaks stay visible in markdown', () => {
  expect(ensureMarkdownHardLineBreaks('\na\r\nb\nc\n\nd')).toBe('\na  \nb  \nc\n\nd');
});

test('spans merge from the first start to the last end', () => {
  const spans = [{ startTime: 10, endTime: 20 }, undefined, { startTime: 5, endTime: 30 }, { endTime: 50 }];
  expect(mergeSpans(spans)).toEqual({ startTime: 5, endTime: 50 });
  expect(mergeSpans([...spans, { startTime: 40 }])).toEqual({ startTime: 5, endTime: null });
  expect(mergeSpans([{ startTime: 0, endTime: 9 }])).toBeUndefined();
  expect([-1, 59.9, 60, 3725, NaN].map(formatDurationText)).toEqual(['0s', '59s', '1m 00s', '62m 05s', undefined]);
});

describe('the thinking card', () => {
  const cardOf = (parts: BotMessagePart[], running = false, locale = 'en') =>
    resolveThinkingCard(resolveMessageRounds(answer({ parts }))[0]!, running, locale);

  test('counts steps and shows how far they are', () => {
    const parts = [thinking('Done! Now the second sentence\n'), tool('a'), tool('b', { status: 'running' })];
    expect(cardOf(parts, true)).toMatchObject({
      stepCount: 2,
      doneStepCount: 1,
      liveLine: 'Now the second sentence',
      waitingLabel: 'Processing',
      nodes: [{ kind: 'note' }, { kind: 'step', id: 'r0:1:a' }, { kind: 'step' }],
    });
    expect(cardOf(parts, true).progressTarget).toBeCloseTo(0.37);
    expect(cardOf(parts).progressTarget).toBe(1);
    expect(cardOf([thinking(`${'x'.repeat(41)}！`)], true).liveLine).toBe(`${'x'.repeat(40)}…`);
  });

  test.each([
    ['[1,2,3]', 'quote', 'en', '3 results'],
    ['[1]', 'my_Web_Search', 'en', '1 news item'],
    ['{"total":4}', 'quote', 'zh-Hans', '4 条结果'],
    ['{"results":[],"count":5}', 'quote', 'en', 'Details'],
    ['plain', 'quote', 'zh-Hans', '查看详情'],
    ['[1] Reuters: Apple beats', 'web_search', 'en', 'Details'],
    ['{"results":[{"title":', 'quote', 'en', 'Details'],
  ])('sums up %j of %s in %s as %s', (summary, toolName, locale, expected) => {
    const [node] = cardOf([tool(toolName, { detail: { summary } })], false, locale).nodes;
    expect(node).toMatchObject({ step: { metaLabel: expected } });
  });
});
