/*
 * Korean texts for signing in. The type lets keys be left out but not invented, and `ko` fills the
 * gaps from the English namespace of the same name.
 */
import type { veltaAuth as english } from '@/i18n/resources/en/veltaAuth';

export const veltaAuth: Partial<typeof english> = {
  cta: '시작하기',
  login_email_btn: '이메일',
  login_phone_btn: '전화번호',
  login_place_email: '이메일 입력',
  login_place_phone: '전화번호 입력',
  continue: '계속',
  search: '검색',
  back: '뒤로',
  ok: '확인',
  'velta-oauth-cancel': '취소',
  'velta-oauth-confirm': '확인',
  'velta-login-resend': '코드 다시 보내기',
  'velta-login-code-sent': '코드를 보냈습니다',
  loginFailed: '로그인하지 못했습니다',
};
