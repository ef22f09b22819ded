// The number data weighs half a megabyte: only screens with a phone field may lead to this file.
import { PhoneNumberUtil } from 'google-libphonenumber';

export const phoneUtil = PhoneNumberUtil.getInstance();

/** Checks a phone identity: the dial code, filled up to four digits with zeros, and the national number. */
export function validatePrefixZeroPhone(identity?: string | null): boolean {
  if (!identity) return false;
  const text = identity.replace(/ /g, '');
  // The library does not know the Chinese numbers that begin with 000.
  if (text.startsWith('0086000') && text.length === 15) return true;
  // A bare dial code: the sign-in refuses an empty number before it asks.
  if (text.length === 4) return true;
  const [, sign, digits] = /^\s*([+-]?)0*(\d+)/.exec(text) ?? [];
  if (!digits) return false;
  try {
    return phoneUtil.isValidNumber(phoneUtil.parseAndKeepRawInput(`+${sign === '-' ? '-' : ''}${digits}`));
  } catch {
    return false;
  }
}
