/*
 * Checks phone numbers, passwords and numeric text, and passes on shared validators so that
 * callers can import them from one place.
 */
import { phoneUtil } from '@/service/utils/phoneValidators';
import { validateValidateCode } from '@/service/utils/validators';

export { phoneUtil, validatePrefixZeroPhone } from '@/service/utils/phoneValidators';
export { EmailRegx, validateEmail, validateValidateCode } from '@/service/utils/validators';

/** Six to 24 printable ASCII characters without blanks, a letter and a digit among them. */
const PASSWORD = /^(?=.*[A-Za-z])(?=.*\d)[\x21-\x7E]{6,24}$/;

/**
 * Text that can't be parsed makes parse throw, which counts as invalid.
 */
export function validatePhone(region?: string | null, number?: string | null): boolean {
  if (!region || !number) return false;
  try {
    return phoneUtil.isValidNumberForRegion(phoneUtil.parse(number, region), region);
  } catch {
    return false;
  }
}

/**
 * Blank text is ruled out separately, because Number turns it into 0.
 */
export const isNumeric = (value: unknown) =>
  typeof value === 'string' && value.trim() !== '' && !Number.isNaN(Number(value));

/**
 * The length is taken untrimmed: '123' passes and '12' does not.
 */
export const checkIsPhone = (text?: string | null) => (text ?? '').length > 2 && isNumeric(text);

export const validatePassword = (text?: string | null) => PASSWORD.test(text ?? '');

/** Nothing while the field is empty. */
export const validateTransactionPassword = (text?: string | null) => (text ? validateValidateCode(text) : undefined);
