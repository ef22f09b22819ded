import { CaptchaType } from '@/service/api/enums';

import {
  filterAndRankCountries,
  getCountrySearchScore,
  getPhoneIdentity,
  parseLastAccountHint,
} from './accountIdentity';
import { isAccountValidForAuth } from './accountValidity';
import type { PhoneCountry } from './signInService';

const country = (acronym: string, name: string, englishName: string, phoneCode: string): PhoneCountry => ({
  acronym,
  name,
  englishName,
  phoneCode,
});
const china = country('CN', '中国', 'China', '0086');
const usa = country('US', '美国', 'United States', '1');
const austria = country('AT', '奥地利', 'Austria', '43');
const australia = country('AU', '澳大利亚', 'Australia', '61');
const belarus = country('BY', '白俄罗斯', 'Belarus', '375');

test('phone identities, there and back', () => {
  expect(getPhoneIdentity('86', ' 138 0013 8000 ')).toBe('0086138 0013 8000');
  expect(parseLastAccountHint('008613800138000')).toEqual({
    accountType: CaptchaType.phone,
    account: '13800138000',
    dialCode: '86',
  });
  expect(parseLastAccountHint(' user@example.com ')).toEqual({
    accountType: CaptchaType.email,
    account: 'user@example.com',
  });
  for (const none of [null, ' ', '1234', '0000123', '0086abc']) expect(parseLastAccountHint(none)).toBeNull();
});

test.each([
  ['+86', china, 1000],
  ['086', china, 1000],
  ['8', china, 799],
  ['00', china, null],
  ['7', belarus, null],
  ['at', austria, 600],
  ['a', austria, 500],
  ['chi', china, 380],
  ['国', usa, 300],
  ['  ', usa, 0],
  ['xyz', usa, null],
])('"%s" finds a country with the score it deserves', (query, candidate, score) => {
  expect(getCountrySearchScore(candidate, query)).toBe(score);
});

test('the best match comes first, equal ones by dial code and name', () => {
  const all = [belarus, usa, australia, china, austria];
  expect(filterAndRankCountries(' ', all)).toBe(all);
  expect(filterAndRankCountries('us', all)).toEqual([usa, austria, australia, belarus]);
});

test.each([
  [CaptchaType.phone, '13800138000', '86', true],
  [CaptchaType.phone, '123', '86', false],
  [CaptchaType.phone, '  ', '86', false],
  [CaptchaType.email, ' user+news@example.com ', '', true],
  [CaptchaType.email, 'user@example', '', false],
])('an account of type %s, "%s", may be submitted: %s %s', (type, account, dialCode, valid) => {
  expect(isAccountValidForAuth(type, account, dialCode)).toBe(valid);
});
