/*
 * Traditional Chinese texts about sign-in codes and ended sessions, held to the English set of
 * keys by their type.
 */
import type { auth as english } from '@/i18n/resources/en/auth';

export const auth: typeof english = {
  'velta-login-code-sent': '驗證碼已發送，請於下一步輸入',
  'velta-native-send-code-timeout': '請求逾時，請重試',
  sessionEndedMaybeOtherDevice: '登入已失效，你的帳號可能已在其他裝置登入，請重新登入',
};
