// All that leads to the phone-number data, or shares code with it, loads together and on demand:
// the three sign-in screens, and what the form of the Pro waitlist borrows from them.
export { AccountScreen } from './account/AccountScreen';
export { PhoneCountryPickerSheet } from './account/PhoneCountryPickerSheet';
export { readPhone } from './account/typedPhone';
export { CodeScreen } from './code/CodeScreen';
export { OauthBindScreen } from './oauth/OauthBindScreen';
export { validatePrefixZeroPhone } from '@/service/utils/phoneValidators';
