import {
  captchaTypeToAuthMethod,
  mapAvatarFileFormat,
  mapHistoryGroupKey,
  mapNicknameFailReason,
  mapOtpFailReason,
  normalizeSkillName,
  skillNameToCtaBtnName,
} from './valueMappers';

test.each([
  [normalizeSkillName, ' Stock-Pick ', 'stock_pick'],
  [normalizeSkillName, 'hot_trades_daily', 'hot'],
  [normalizeSkillName, 'options_grid', 'options'],
  [normalizeSkillName, 'photo_tools', 'hot'],
  [normalizeSkillName, 'My Skill', 'my_skill'],
  [normalizeSkillName, '  ', 'unknown'],
  [skillNameToCtaBtnName, 'earnings', 'btn_skill_earnings'],
  [skillNameToCtaBtnName, 'dca', null],
  [mapOtpFailReason, 'Expired after too many tries', 'expired'],
  [mapOtpFailReason, '操作过于频繁', 'too_many_attempts'],
  [mapOtpFailReason, '', 'wrong_code'],
  [mapNicknameFailReason, 'invalidEndpoints', 'edge_char'],
  [mapNicknameFailReason, 'empty', 'empty'],
  [mapAvatarFileFormat, 'me.PNG', 'png'],
  [mapAvatarFileFormat, 'me.heic', 'jpg'],
])('%o of "%s" is %s', (mapper, input, output) => {
  expect(mapper(input)).toBe(output);
});

test('captcha types and history groups', () => {
  expect([1, 2, 9].map(captchaTypeToAuthMethod)).toEqual(['phone', 'email', 'email']);
  expect(['Today', '30 days', 'May'].map((title) => mapHistoryGroupKey(title, 'Today', '30 days'))).toEqual([
    'today',
    'within_30d',
    'over_30d',
  ]);
});
