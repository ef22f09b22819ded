/*
 * Simplified Chinese texts about sign-in codes and ended sessions, held to the English set of keys
 * by their type.
 */
import type { auth as english } from '@/i18n/resources/en/auth';

export const auth: typeof english = {
  'velta-login-code-sent': '验证码已发送，请在下一步输入',
  'velta-native-send-code-timeout': '请求超时，请重试',
  sessionEndedMaybeOtherDevice: '登录已失效，你的账号可能已在其他设备登录，请重新登录',
};
