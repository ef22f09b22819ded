import { APP_TYPEWRITER_TUNING, initialTypewriterState, planTypewriterStep } from './typewriter';

function step(fullText: string, input: Partial<Parameters<typeof planTypewriterStep>[0]> = {}) {
  const { revealedLength, state, done } = planTypewriterStep({
    fullText,
    revealedLength: 0,
    elapsedMs: 40,
    streamEnded: false,
    state: initialTypewriterState,
    tuning: APP_TYPEWRITER_TUNING,
    ...input,
  });
  return { shown: fullText.slice(0, revealedLength), rate: state.rate, budget: Number(state.budget.toFixed(3)), done };
}

test.each([
  ['finishes its word', 'hello world', {}, { shown: 'hello', rate: 45, budget: -0.45 }],
  ['may stop in a word', 'hello world', { tuning: undefined }, { shown: 'he', rate: 28, budget: 0.22 }],
  ['finishes a contraction', "don't worry", {}, { shown: "don't", rate: 45, budget: -0.5 }],
  [
    'pauses after a clause',
    '黄金，上涨了百分',
    { streamEnded: true, elapsedMs: 80 },
    { shown: '黄金，', rate: 80, budget: 0 },
  ],
  ['counts a long sleep as a short one', '黄'.repeat(20), { elapsedMs: 9000 }, { shown: '黄黄黄', budget: 0.6 }],
  ['keeps what it cannot spend', '黄金', { elapsedMs: 10 }, { shown: '', budget: 0.45 }],
  ['never splits a character', '😀😀', {}, { shown: '😀', budget: 0.8 }],
  ['has nothing left to do', 'done', { revealedLength: 9 }, { shown: 'done', rate: 0, budget: 0, done: true }],
])('a step %s', (_case, text, input, expected) => {
  expect(step(text, input)).toMatchObject(expected);
});

test('the rate moves toward its target step by step', () => {
  expect(step('黄'.repeat(100), { state: { rate: 50, budget: 0 } }).rate).toBeCloseTo(50 + 0.25 * (100 / 1.2 - 50));
});
