import { appTranslator } from '@/i18n/translator';

import { formatCardTimeLabel } from './cardTime';
import { mixSrgbColor } from './colors';
import { parseDailyCardContent, stripDailyCardMarkdown } from './content';

test.each([
  ['**1%** up, **2%** down', ['<1%>', ' up, ', '<2%>', ' down'], '1% up, 2% down'],
  ['**open', ['**open'], '**open'],
  ['****', ['****'], '****'],
  ['**two\nlines**', ['**two\nlines**'], '**two\nlines**'],
  ['', [], ''],
])('the marks of %j', (text, runs, stripped) => {
  expect(parseDailyCardContent(text).map((run) => (run.tone === 'metric' ? `<${run.text}>` : run.text))).toEqual(runs);
  expect(stripDailyCardMarkdown(text)).toBe(stripped);
});

test.each([
  ['2025-03-05T00:01', 'en', 'Today · Mar 5'],
  ['2025-03-04T23:59', 'zh-Hans', '昨天 · 3月4日'],
  ['2025-03-03T23:59', 'en', 'Mar 3'],
  ['soon', 'en', undefined],
] as const)('just after midnight, a card of %s reads in %s: %s', (time, locale, label) => {
  const t = appTranslator.getFixedT(locale, 'feed');
  expect(formatCardTimeLabel(time, locale, t, new Date(2025, 2, 5, 0, 5))).toBe(label);
});

test.each([
  ['#2D6BFF', '#2D3440', 0.48, '#2d4e9c'],
  ['#159C58', '#FFFFFF', 0.32, '#b4dfca'],
  ['#159C58', 'transparent', 0.36, 'rgba(21,156,88,0.36)'],
  ['transparent', '#FFFFFF', 0.5, 'rgba(128,128,128,0.5)'],
])('%s and %s at %d give %s', (a, b, weight, mixed) => expect(mixSrgbColor(a, b, weight)).toBe(mixed));
