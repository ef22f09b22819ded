import { CaptchaType } from '@/service/api/enums';
import { validatePrefixZeroPhone } from '@/service/utils/phoneValidators';
import { validateEmail } from '@/service/utils/validators';

import { getPhoneIdentity } from './accountIdentity';

/** Whether a typed account may be submitted. Loads the phone-number library: only screens with an account field import this. */
export function isAccountValidForAuth(type: CaptchaType, account: string, dialCode: string): boolean {
  const typed = account.trim();
  if (!typed) return false;
  return type === CaptchaType.phone ? validatePrefixZeroPhone(getPhoneIdentity(dialCode, typed)) : validateEmail(typed);
}
