import {
  clampPromptInputHeight,
  fillsAllRows,
  normalizeTypewriterPlaceholders,
  PROMPT_INPUT_PLACEHOLDERS,
  promptControls,
  promptInputHeightForRows,
  resampleBarHeights,
  waveBarsForWidth,
} from './promptRules';

test.each([
  [0, 30.7],
  [30.8, 53.4],
  [100, 121.5],
  [1000, 235],
])('a text %d high gets a field of %d', (height, field) => {
  expect(clampPromptInputHeight(height, 1, 10)).toBeCloseTo(field, 5);
});

test('every whole number of rows keeps its height, also when the field reports whole pixels', () => {
  for (let rows = 1; rows <= 10; rows += 1) {
    const height = promptInputHeightForRows(rows);
    expect(clampPromptInputHeight(height, 1, 10)).toBeCloseTo(height, 5);
    expect(fillsAllRows(Math.ceil(height), 10)).toBe(rows === 10);
  }
  expect(promptInputHeightForRows(1.7)).toBeCloseTo(30.7);
  expect(clampPromptInputHeight(1000, 3, 2)).toBeCloseTo(promptInputHeightForRows(3));
});

test('examples without a text are dropped; without any the app has its own', () => {
  expect(
    normalizeTypewriterPlaceholders([
      { displayText: ' Why? ', prompt: ' ' },
      { promptKey: 'k', displayText: 'Buy', prompt: ' Buy it ' },
      { displayText: '  ' },
    ]),
  ).toEqual([
    { promptKey: '', displayText: 'Why?', prompt: 'Why?' },
    { promptKey: 'k', displayText: 'Buy', prompt: 'Buy it' },
  ]);
  expect(normalizeTypewriterPlaceholders([{ displayText: '' }])).toBe(PROMPT_INPUT_PLACEHOLDERS);
});

test('the action button stops before it sends, and sends before it offers an example', () => {
  const offered = { promptKey: '', displayText: 'Why?', prompt: 'Why?' };
  const idle = {
    value: ' \n',
    voicePhase: 'idle' as const,
    isStreaming: false,
    disableSendOnly: false,
    blockSend: false,
    isHero: true,
    focused: false,
    offered,
  };
  const action = (change: Partial<Parameters<typeof promptControls>[0]>) =>
    promptControls({ ...idle, ...change }).action;
  const onCancel = () => {};

  expect(action({})).toBe('seed');
  expect(action({ value: 'Hi' })).toBe('send');
  expect(action({ value: 'Hi', isStreaming: true })).toBe('send');
  expect(action({ value: 'Hi', isStreaming: true, onCancel, blockSend: true })).toBe('stop');
  for (const refused of [
    { value: 'Hi', disableSendOnly: true },
    { blockSend: true },
    { focused: true },
    { isHero: false },
    { offered: undefined },
  ]) {
    expect(action(refused)).toBe('none');
  }
});

test('the wave fills its width', () => {
  expect([0, 1, 100].map(waveBarsForWidth)).toEqual([0, 1, 20]);
  expect(resampleBarHeights([4, 8], 3)).toEqual([4, 6, 8]);
  expect(resampleBarHeights([], 2)).toEqual([5, 5]);
  expect(resampleBarHeights([4, 8], 1)).toEqual([8]);
});
