/*
 * Pins down which names validateName accepts, what trimmed value it gives back, and which code it
 * names for texts that break several rules.
 */
import { validateName } from './nickname';

test.each([
  ['  ab  ', 'ab'],
  ['\u3000a b.c_d-e\ufeff', 'a b.c_d-e'],
  ['牛', '牛'],
  ['牛'.repeat(10), '牛'.repeat(10)],
  ['\u4dc0\u4dff', '\u4dc0\u4dff'],
])('%j is saved as %j', (text, value) => {
  expect(validateName(text)).toEqual({ ok: true, value });
});

// '_a!' breaks two rules and expects invalidChars, since the characters are tested before the
// ends.
test.each([
  ['empty', ['', ' \t ']],
  ['length', ['a', '!', '\u4dc0', '😀', 'a'.repeat(21), '牛'.repeat(11)]],
  ['invalidChars', ['ab!', '_a!', 'a\t\tb', 'a\u00a0b', 'a😀', 'a\u{20000}', 'あい', 'a\nb']],
  ['invalidEndpoints', ['ab_', '-ab', '.a  b']],
  ['consecutiveSpaces', ['a  b']],
])('refuses with %s, the first rule that fails', (code, texts) => {
  expect(texts.map(validateName)).toEqual(texts.map(() => ({ ok: false, code })));
});
