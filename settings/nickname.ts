/**
 * Decides whether a name can be used and, if not, gives a code that nameErrorText turns into a
 * translated message. The text is trimmed, measured and then tested for characters, ends and
 * double spaces, in that order. The same two limits feed the length test and the message, which
 * keeps both in step.
 */
export const NAME_MIN_LENGTH = 2;
export const NAME_MAX_LENGTH = 20;

type NameErrorCode = 'empty' | 'length' | 'invalidChars' | 'invalidEndpoints' | 'consecutiveSpaces';

export type NameValidationResult = { ok: true; value: string } | { ok: false; code: NameErrorCode };

const DOUBLE_WIDTH = /[\u3400-\u4dbf\u4e00-\u9fff]/;
const ALLOWED_CHARACTERS = /^[A-Za-z0-9\u3400-\u9fff ._-]+$/;
const SIGN_AT_AN_END = /^[._-]|[._-]$/;

/** An ideograph takes the room of two letters. */
const visualLength = (text: string) =>
  Array.from(text).reduce((length, character) => length + (DOUBLE_WIDTH.test(character) ? 2 : 1), 0);

/** The first rule that fails names the code. What goes to the service is the trimmed value of the result. */
export function validateName(text: string): NameValidationResult {
  const value = text.trim();
  if (!value) return { ok: false, code: 'empty' };
  const length = visualLength(value);
  // Ten ideographs measure 20 and pass, eleven measure 22 and fail; a single one measures 2 and
  // passes.
  if (length < NAME_MIN_LENGTH || length > NAME_MAX_LENGTH) return { ok: false, code: 'length' };
  if (!ALLOWED_CHARACTERS.test(value)) return { ok: false, code: 'invalidChars' };
  if (SIGN_AT_AN_END.test(value)) return { ok: false, code: 'invalidEndpoints' };
  if (value.includes('  ')) return { ok: false, code: 'consecutiveSpaces' };
  return { ok: true, value };
}

const ERROR_TEXT_KEYS: Record<NameErrorCode, string> = {
  empty: 'velta_settings_name_error_empty',
  length: 'velta_settings_name_error_length',
  invalidChars: 'velta_settings_name_error_invalid_chars',
  invalidEndpoints: 'velta_settings_name_error_invalid_endpoints',
  consecutiveSpaces: 'velta_settings_name_error_consecutive_spaces',
};

type Translate = (key: string, options: { ns: string; min: number; max: number }) => string;

export const nameErrorText = (code: NameErrorCode, t: Translate) =>
  t(ERROR_TEXT_KEYS[code], { ns: 'profile', min: NAME_MIN_LENGTH, max: NAME_MAX_LENGTH });
