/*
 * Checks the hooks and labels of the thinking card together with the shared store for tool
 * presentation. Fake timers drive the intervals, the delayed fetches and the clocks, so each
 * expected second can be worked out from the time passed. The store and its saved configurations
 * live at module level and outlast a single test. Tests that load therefore use different locales,
 * or they would be given a configuration that an earlier one has saved.
 */
import { act, renderHook } from '@testing-library/react-native';

import type { BotMessageBlock } from '../blocks';
import {
  defaultThinkingMetaLabel,
  defaultThinkingSecondsLabel,
  defaultThoughtForLabel,
  useCarouselText,
  useRoundSeconds,
  useStableRounds,
} from './thinkingCard';
import { loadToolPresentation, type ToolPresentationConfig, useLoadToolPresentation } from './toolPresentation';

/**
 * The async advance also lets pending promises settle, and act applies the resulting state updates
 * before the next expectation reads them.
 */
const passTime = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  jest.useFakeTimers();
  // Loads that fail, and tools that a configuration does not describe, are logged with
  // console.warn.
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => jest.useRealTimers());

test('the seconds of a round follow the service, never run backwards, and stay when it ends', async () => {
  const now = Date.now();
  interface Props {
    running: boolean;
    startTime?: number;
    endTime?: number;
  }
  const { result, rerender } = renderHook(({ running, ...span }: Props) => useRoundSeconds(running, undefined, span), {
    initialProps: { running: true, startTime: now - 10_000 } as Props,
  });
  expect(result.current).toBe(10);
  await passTime(2000);
  expect(result.current).toBe(12);
  rerender({ running: true, startTime: now - 1000 });
  // The new start is by now 3 seconds back, less than the 12 already counted, so the larger number
  // stays.
  expect(result.current).toBe(12);
  rerender({ running: true, startTime: now - 30_000 });
  // This start was 30 seconds before the test began, and 2 seconds have passed since: 32 is more
  // than 12 and takes over.
  expect(result.current).toBe(32);
  await passTime(900);
  rerender({ running: false });
  await passTime(5000);
  // The clock stopped at 32.9 seconds, which rounds down to 32. The 5 seconds after the stop are
  // not counted.
  expect(result.current).toBe(32);
  rerender({ running: false, startTime: 100, endTime: 5000 });
  // With both ends known the span replaces the count: 4900 ms are 4 whole seconds.
  expect(result.current).toBe(4);
});

// In the first row the start of 1 ms after the epoch is more than a day old, so it is ignored and
// counting begins at 0. The last row has neither a clock that ran nor a measured time.
test.each([
  [true, undefined, 1, 0],
  [false, 12_000, undefined, 12],
  [false, undefined, undefined, undefined],
])('a round that runs %j, with %j ms and the start %j, counts %j', (running, thinkMs, startTime, expected) => {
  expect(renderHook(() => useRoundSeconds(running, thinkMs, { startTime })).result.current).toBe(expected);
});

test('the texts of a running step rotate', async () => {
  const { result, rerender } = renderHook(({ active }: { active: boolean }) => useCarouselText(['a', 'b'], active), {
    initialProps: { active: true },
  });
  const seen = [result.current];
  for (let tick = 0; tick < 2; tick += 1) {
    await passTime(1200);
    seen.push(result.current);
  }
  rerender({ active: false });
  // After two ticks the index is 2, and 2 % 2 leads back to the first text.
  expect([...seen, result.current]).toEqual(['a', 'b', 'a', undefined]);
});

test('rounds that look the same are the same, until the tools are shown otherwise', async () => {
  const block = (text: string): BotMessageBlock => ({
    role: 'assistant',
    parts: [
      { type: 'thinking', text },
      { type: 'tool', toolName: 'quote' },
    ],
  });
  // The block is built anew on each render, so the memo cannot hold the list. What keeps its
  // identity is the comparison of signatures.
  const { result, rerender } = renderHook(({ text }: { text: string }) => useStableRounds(block(text), false), {
    initialProps: { text: 'one' },
  });
  const first = result.current;
  rerender({ text: 'two' });
  // "one" and "two" have the same length, and the signature takes only the length of a text.
  // "three" is longer and gives a new list.
  expect(result.current).toBe(first);
  rerender({ text: 'three' });
  expect(result.current[0]!.thinking).toBe('three');

  const catalog = { running: 'Reading', done: 'Read the price', error: 'No price' };
  // The new configuration raises the revision, which makes the mounted hook work out the rounds
  // again although the text is unchanged.
  await act(() => loadToolPresentation(async () => ({ tools: { quote: { catalog } } }), { locale: 'en' }));
  expect(result.current[0]!.tools[0]!.title).toBe('No price');
});

test('the tool presentation belongs to the mode and language asked for last', async () => {
  const configs: Record<string, ToolPresentationConfig> = { pro: { tools: {} }, standard: { tools: {} } };
  const fetched: string[] = [];
  const { result, rerender } = renderHook(
    ({ mode, enabled = true }: { mode: 'pro' | 'standard'; enabled?: boolean }) =>
      useLoadToolPresentation(
        async () => {
          fetched.push(mode);
          // The first request takes longer than the second, so the answer for "pro" arrives after
          // "standard" is already shown.
          await new Promise((resolve) => setTimeout(resolve, mode === 'pro' ? 100 : 10));
          return configs[mode];
        },
        { mode, enabled, locale: 'test' },
      ),
    { initialProps: { mode: 'pro' } },
  );
  rerender({ mode: 'standard' });
  await passTime(200);
  expect(result.current).toMatchObject({ loaded: true, loading: false });
  expect(result.current.config).toBe(configs.standard);
  const { revision } = result.current;
  rerender({ mode: 'pro' });
  await passTime(0);
  expect(result.current.config).toBe(configs.pro);
  expect(result.current.revision).toBe(revision + 1);
  // The late answer for "pro" was not shown but was saved under its key, so going back to that
  // mode needs no third fetch.
  expect(fetched).toEqual(['pro', 'standard']);

  await act(() => loadToolPresentation(async () => ({ tools: [] }) as never, { locale: 'other' }));
  expect(result.current).toMatchObject({ config: null, error: 'unsupported-or-empty' });
  // A rejected fetch does not reject the load; its message ends up in the state.
  await act(() => loadToolPresentation(() => Promise.reject(new Error('offline')), { locale: 'third' }));
  expect(result.current.error).toBe('offline');
});

test('labels speak two languages', () => {
  expect([59, 125, undefined].map((seconds) => defaultThinkingSecondsLabel(seconds, 'en'))).toEqual([
    'Thinking 59s',
    'Thinking 2m 05s',
    'Thinking',
  ]);
  // Zero seconds count as no duration, and the locale is matched without regard to case.
  expect([defaultThoughtForLabel(0, 'en'), defaultThoughtForLabel(60, 'ZH-hant')]).toEqual([
    'Thought process',
    '已思考 1m 00s',
  ]);
  expect(defaultThinkingMetaLabel(3, 5, 'en')).toBe('· 3 steps · 5 sources');
  // Data points push out the number of sources, which is shown only when there are neither data
  // points nor news.
  expect(defaultThinkingMetaLabel(3, 5, 'zh', { dataPoints: 12 })).toBe('· 3 步 · 12 项数据');
});
