/*
 * Pins how dictated text is cut into the field, which final text wins, and how the elapsed time
 * reads.
 */
import {
  buildVoiceInputOnCancel,
  buildVoiceInputWithFinal,
  buildVoiceInputWithPartial,
  formatVoiceRecordElapsed,
  resolveVoiceFinalText,
} from './voiceText';

test('voice text stands at the anchor and replaces the one before', () => {
  expect(buildVoiceInputWithPartial('Buy ', 4, ' app', '')).toBe('Buy  app');
  expect(buildVoiceInputWithFinal('Buy it', 4, 'two', 'it')).toBe('Buy twoit');
  // An anchor past the end keeps the whole text, and one below zero counts as 0.
  expect(buildVoiceInputOnCancel('Buy ', 99, '')).toBe('Buy ');
  expect(buildVoiceInputWithPartial('Buy', -1, 'x', 'Buy')).toBe('xBuy');
});

test('the final text falls back to the raw one', () => {
  expect(resolveVoiceFinalText({ final_text: ' apple ', raw_text: 'app le' })).toBe('apple');
  expect(resolveVoiceFinalText({ final_text: '', raw_text: 'app le' })).toBe('app le');
  expect(resolveVoiceFinalText({})).toBe('');
});

// Time is rounded down and held between zero and the limit: 7999 gives 7 seconds, 99,000 becomes
// 60,000.
test.each([
  [-5, '0:00'],
  [7999, '0:07'],
  [60_000, '1:00'],
  [99_000, '1:00'],
])('%d ms read %s', (elapsed, text) => {
  expect(formatVoiceRecordElapsed(elapsed)).toBe(text);
});
