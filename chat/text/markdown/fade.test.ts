import { advanceFadeTrack, buildFadeSpans, fadeOpacityAt, splitGraphemes } from './fade';

const advance = (track: Parameters<typeof advanceFadeTrack>[0], text: string, now: number) =>
  advanceFadeTrack(track, text, now, splitGraphemes);

test.each([
  [0, 0.15],
  [27, 0.15],
  [28, 0.25],
  [110, 0.625],
  [183, 0.875],
  [184, 1],
  [NaN, 1],
])('is at the age of %d ms at opacity %d', (age, opacity) => {
  expect(fadeOpacityAt(age)).toBe(opacity);
});

test('shows a long text at once and lets its end fade in', () => {
  const track = advance(null, 'x'.repeat(30), 1000);
  expect(track.stamps.filter((stamp) => stamp === -Infinity)).toHaveLength(18);
  const { spans, pending } = buildFadeSpans(track, 1000);
  expect(pending).toBe(true);
  expect(spans[0]!.text.length).toBeGreaterThanOrEqual(18);
  expect(spans.at(-1)).toEqual({ text: expect.any(String), opacity: 0.15 });
  expect(buildFadeSpans(track, 1220).pending).toBe(false);
});

test('spreads new characters over the time since the last ones', () => {
  const first = advance(null, 'a', 1000);
  expect(advance(first, 'abc', 1050).stamps).toEqual([1000, 1025, 1050]);
  expect(advance(first, 'abc', 3000).stamps).toEqual([1000, 2890, 3000]);
  expect(advance(first, 'a', 3000)).toBe(first);
});

test('takes a character of several code points as one', () => {
  expect(splitGraphemes('e\u0301👨‍👩‍👧')).toHaveLength(2);
});
