import { recordReports } from '@/analytics/testClient';
import { CaptchaType } from '@/service/api/enums';
import { muteConsole } from '@/service/testConsole';
import { playService } from '@/service/testService';

import {
  CaptchaVerificationFailedError,
  fetchCountryList,
  handleCaptchaFlowError,
  mapSendVerifiedCodeError,
  sendVerifiedCodeWithRiskCheck,
  validateCodeIsSafety,
} from './signInService';

const address = 'user+1@example.com';
const sent = { code: 200 };
const risky = { code: 1010008 };
const tooOften = { code: 1010002 };
let replies: Record<string, object[]>;
const bodies: unknown[] = [];
let events: ReturnType<typeof recordReports>['events'];

beforeEach(() => {
  bodies.length = 0;
  muteConsole();
  ({ events } = recordReports());
  playService(({ method, body }) => {
    if (body) bodies.push(body);
    return replies[method]!.shift();
  });
});

test.each([
  ['no risk: a code at once', [{ code: 200, data: false }], [sent], 0, 'sent'],
  ['a risk: captcha first', [{ code: 200, data: true }], [sent], 1, 'sent'],
  ['a risk code as text', [{ code: '1010008' }], [sent], 1, 'sent'],
  ['the send finds a risk', [{ code: 200 }], [risky, sent], 1, 'sent'],
  ['never a second captcha', [{ code: 200 }], [risky, risky], 1, 'CAPTCHA_VERIFICATION_FAILED'],
  ['a failure after the captcha', [risky], [tooOften], 1, 'CAPTCHA_VERIFICATION_FAILED'],
  ['success as text is none', [{ code: '200' }], [], 0, /mysterious/i],
])('%s', async (_name, riskReplies, sendReplies, captchas, expected) => {
  replies = { GET: [...riskReplies], POST: [...sendReplies] };
  const requestCaptcha = jest.fn(async () => 'captcha-token');
  const send = sendVerifiedCodeWithRiskCheck(CaptchaType.email, address, requestCaptcha);
  if (expected === 'sent') await send;
  else await expect(send).rejects.toThrow(expected);
  expect(requestCaptcha).toHaveBeenCalledTimes(captchas);
  if (captchas) {
    expect(bodies.at(-1)).toEqual({
      type: 2,
      identity: address,
      captchaChannel: 'ALI_CLOUD',
      securityToken: 'captcha-token',
    });
  }
});

test('a closed captcha is silent, a failed one says so', async () => {
  replies = { GET: [risky], POST: [] };
  const showToast = jest.fn();
  const translate = (key: string) => key;
  const cancelled = await sendVerifiedCodeWithRiskCheck(CaptchaType.email, address, async () => '').catch(
    (error: unknown) => error,
  );
  expect(handleCaptchaFlowError(cancelled, translate, showToast)).toBe(true);
  expect(mapSendVerifiedCodeError(cancelled, translate)).toBeNull();
  expect(showToast).not.toHaveBeenCalled();
  handleCaptchaFlowError(new CaptchaVerificationFailedError(), translate, showToast);
  expect(showToast).toHaveBeenCalledWith('velta-native-captcha-failed-retry');
  expect(handleCaptchaFlowError(new Error('other'), translate, showToast)).toBe(false);
  expect(mapSendVerifiedCodeError({ code: 500 }, translate)).toBe('velta-native-send-code-failed');
});

test('the reports tell each step, and neither the account nor the code', async () => {
  replies = { GET: [{ code: 200 }], POST: [tooOften], PATCH: [{ code: 200, data: { accessToken: 'one-time' } }] };
  await expect(sendVerifiedCodeWithRiskCheck(CaptchaType.email, address, async () => '')).rejects.toThrow();
  const phone = '008613800138000';
  expect(await validateCodeIsSafety(CaptchaType.phone, phone, '123456')).toEqual({ accessToken: 'one-time' });
  expect(events.map(([event]) => event)).toEqual([
    'start_request_code',
    'response_request_code',
    'start_request_verify_code',
    'response_verify_code',
    'login_discernCode',
  ]);
  expect(events[1]![1]).toMatchObject({ countryCode: '0000', account_type: 'email', isSucc: 1, code: 400 });
  expect(events[3]![1]).toMatchObject({ countryCode: '0086', account_type: 'phone', code: 200 });
  expect(events[4]![1]).toMatchObject({ login_type: '手机号', is_success: true });
  const told = JSON.stringify(events);
  for (const secret of [address, phone, '123456']) expect(told).not.toContain(secret);
});

test('a country without a dial code is dropped, and a list that is none has failed', async () => {
  const china = { acronym: 'CN', name: 'China', englishName: 'China', phoneCode: '86' };
  const rows = [null, { name: 'Nowhere' }, { ...china, label: { a: 1 } }];
  replies = { GET: [rows, 'oops'].map((data) => ({ code: 200, data })) };
  expect(await fetchCountryList('en')).toEqual({ ok: true, data: [china] });
  expect(await fetchCountryList('en')).toEqual({ ok: false, data: [] });
});
