import { useRef, useState } from 'react';

import type { AppLocale } from '@/i18n/appLocale';
import { transferReqLanguage } from '@/service/clientHeaders';
import { fetchCountryList, type PhoneCountry } from '@/session/signInService';

import { normalizeDialCode } from '../fields';

/** The form keeps only the code, so among the countries that share one the United States come first. */
export function regionLabel(countries: readonly PhoneCountry[], dialCode: string): string {
  const code = normalizeDialCode(dialCode);
  const candidates = countries.filter(({ phoneCode }) => normalizeDialCode(phoneCode) === code);
  const country = candidates.find(({ acronym }) => acronym === 'US') ?? candidates[0];
  return country ? `${country.acronym} +${code}` : `+${code}`;
}

/** The countries of the picker. `load` asks for them unless they are there or on their way; nothing else does. */
export function useCountryList(locale: AppLocale) {
  const [list, setList] = useState({ countries: [] as PhoneCountry[], loading: false, failed: false });
  const asked = useRef(false);

  async function load() {
    if (asked.current) return;
    asked.current = true;
    setList({ countries: [], loading: true, failed: false });
    const reply = await fetchCountryList(transferReqLanguage(locale)).catch(() => undefined);
    const countries = reply?.ok && Array.isArray(reply.data) ? reply.data : [];
    asked.current = countries.length > 0;
    setList({ countries, loading: false, failed: countries.length === 0 });
  }

  return { ...list, load };
}
