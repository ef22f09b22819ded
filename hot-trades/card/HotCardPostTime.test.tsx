import { act, renderHook } from '@testing-library/react-native';

import { appTranslator } from '@/i18n/translator';

import { useFormattedPostTime } from './HotCardPostTime';
import { formatPostTimeInterval } from './postTime';

const at = (time: string) => new Date(time).getTime();
const NOW = at('2024-03-17T01:05:00');

test.each([
  ['2024-03-17T01:04:01', 'en', 'Just now'],
  ['2024-03-17T00:05:01', 'en', '59 min ago'],
  ['2024-03-17T00:05:00', 'zh-Hans', '1小时前'],
  ['2024-03-16T23:50:00', 'en', 'Yesterday 23:50'],
  ['2024-03-08T00:00:00', 'en', '9 days ago'],
  ['2024-03-07T23:59:00', 'en', '07/03'],
  ['2024-03-07T23:59:00', 'zh-Hant', '03-07'],
  ['2023-03-07T12:00:00', 'en', '2023-03-07'],
  ['2024-03-17T09:05:00', 'en', '2024-03-17 09:05'],
  ['never', 'en', ''],
] as const)('%s reads in %s as "%s"', (time, locale, text) => {
  expect(formatPostTimeInterval(at(time), { locale, t: appTranslator.getFixedT(locale), nowMs: NOW })).toBe(text);
});

test('the text is renewed every minute', () => {
  jest.useFakeTimers({ now: NOW });
  const { result, rerender } = renderHook(useFormattedPostTime, { initialProps: NOW });
  expect(result.current).toBe('Just now');
  act(() => jest.advanceTimersByTime(120_000));
  expect(result.current).toBe('2 min ago');
  rerender(0);
  expect(result.current).toBe('');
});
