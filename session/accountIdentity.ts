import { CaptchaType } from '@/service/api/enums';

import type { PhoneCountry } from './signInService';
import { loadAccountIdentity } from './storage/secureSession';

/** The dial code fills the first four characters of a phone identity. */
const DIAL_CODE_LENGTH = 4;

export interface LastAccountHint {
  accountType: CaptchaType;
  /** The e-mail address, or the national number. */
  account: string;
  dialCode?: string;
}

export const withoutLeadingZeros = (digits: string) => digits.replace(/^0+/, '');

/** The one text by which the service knows a phone number: 0086 and the national number, for example. */
export const getPhoneIdentity = (dialCode: string, number: string) =>
  dialCode.padStart(DIAL_CODE_LENGTH, '0') + number.trim();

/** Turns the identity of the last sign-in back into what the account form shows. */
export function parseLastAccountHint(identity: string | null | undefined): LastAccountHint | null {
  const text = identity?.trim() ?? '';
  if (text.includes('@')) return { accountType: CaptchaType.email, account: text };
  if (!/^\d{5,}$/.test(text)) return null;
  const dialCode = withoutLeadingZeros(text.slice(0, DIAL_CODE_LENGTH));
  return dialCode ? { accountType: CaptchaType.phone, account: text.slice(DIAL_CODE_LENGTH), dialCode } : null;
}

export const loadLastAccountHint = async () => parseLastAccountHint(await loadAccountIdentity());

function dialCodeScore(phoneCode: string, digits: string): number {
  const bare = withoutLeadingZeros(phoneCode);
  if (bare === digits || phoneCode === digits) return 1000;
  const match = [bare, phoneCode].find((code) => code.startsWith(digits));
  return match ? 800 - (match.length - digits.length) : 0;
}

function textScore(text: string | null | undefined, query: string, startsWith: number, contains: number): number {
  const lower = text?.trim().toLowerCase() ?? '';
  if (lower.startsWith(query)) return startsWith;
  return lower.includes(query) ? contains : 0;
}

/** How well a country fits a search text; null when it does not. */
export function getCountrySearchScore(country: PhoneCountry, query: string): number | null {
  const text = query.trim();
  if (!text) return 0;
  const { acronym, name, label, englishName, phoneCode } = country;
  const digits = withoutLeadingZeros(text.replace(/^\+/, ''));
  if (/^\+?\d+$/.test(text)) return (digits && dialCodeScore(phoneCode, digits)) || null;

  const lower = text.toLowerCase();
  const score = Math.max(
    acronym?.toLowerCase() === lower ? 600 : textScore(acronym, lower, 500, 0),
    textScore(name, lower, 400, 300),
    textScore(label, lower, 400, 300),
    textScore(englishName, lower, 380, 280),
    digits ? dialCodeScore(phoneCode, digits) || (phoneCode.includes(digits) ? 200 : 0) : 0,
  );
  return score || null;
}

export function filterAndRankCountries(query: string, countries: PhoneCountry[]): PhoneCountry[] {
  const text = query.trim();
  if (!text) return countries;
  const nameOrder = new Intl.Collator('zh-Hans');
  return countries
    .map((country) => ({ country, score: getCountrySearchScore(country, text) }))
    .filter((entry): entry is { country: PhoneCountry; score: number } => entry.score !== null)
    .sort(
      (a, b) =>
        b.score - a.score ||
        a.country.phoneCode.length - b.country.phoneCode.length ||
        nameOrder.compare(a.country.name, b.country.name),
    )
    .map(({ country }) => country);
}
