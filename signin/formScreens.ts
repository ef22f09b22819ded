// These three share their page kit, and the first brings the phone-number data: they load together, on demand.
export { AccountScreen } from './account/AccountScreen';
export { CodeScreen } from './code/CodeScreen';
export { OauthBindScreen } from './oauth/OauthBindScreen';
