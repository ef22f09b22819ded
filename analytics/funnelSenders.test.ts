import {
  sensorsLogWithAliCaptchaVerify,
  sensorsLogWithBindRegisterH5,
  sensorsLogWithLoginUserSource,
  sensorsLogWithStartRequestCode,
} from './funnelSenders';

test.each([
  ['an e-mail address', { account: 'a@b.co', account_type: 'x' }, { account_type: 'email' }],
  ['a phone number', { account: '13800000000', countryCode: '86' }, { account_type: 'phone', countryCode: '86' }],
  ['no account', { account: '', verifyCode: '' }, {}],
  ['a scene of its own', { scene: 'bind_email' }, { scene: 'bind_email' }],
])('a code request with %s says nothing personal', (_name, properties, expected) => {
  const send = jest.fn();
  sensorsLogWithStartRequestCode(properties, send);
  expect(send.mock.calls).toEqual([['start_request_code', { scene: 'login', isH5: true, ...expected }]]);
});

test('the other senders', () => {
  const send = jest.fn();
  const setProfile = jest.fn();
  sensorsLogWithBindRegisterH5({ account: 'a@b.co', verifyCode: '123456' }, send);
  sensorsLogWithAliCaptchaVerify(false, send);
  sensorsLogWithLoginUserSource({ channelId: 'user_share', channelName: 'referral' }, { x: 1 }, setProfile, send);
  expect(send.mock.calls).toEqual([
    ['login_userRegister', { account_type: 'email' }],
    ['ali_captcha_verify_error'],
    ['login_userSource', { x: 1, referral: '' }],
  ]);
  expect(setProfile).toHaveBeenCalledWith({ source_id_client: 'user_share', source_name_client: 'referral' });
});

test('without a sender of their own and outside a browser they do nothing', () => {
  expect(() => sensorsLogWithStartRequestCode({ countryCode: '1' })).not.toThrow();
});
