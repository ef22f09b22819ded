import { resolveApiErrorMessage } from './apiErrors';
import { resolvePhoneDialCode, useAppSettingStore } from './appSettings';
import { muteConsole } from './testConsole';
import { playService } from './testService';

const countries = [
  { acronym: 'CA', phoneCode: '1' },
  { acronym: 'KR', phoneCode: '82' },
];
const fetchSettings = () => useAppSettingStore.getState().fetchSettings();

test('loads once, after as many tries as it takes, and then knows more error texts', async () => {
  muteConsole();
  const entries = [
    { key: 'country', value: 'KR' },
    { key: 'apiCode.EN.77', value: 'English text' },
    { key: 'apiCode.ZH-TW.77', value: '繁體' },
    { key: 'apiCode.ZH-CN.78', value: '简体' },
  ];
  const replies = [
    { code: 200, data: [] },
    { code: '200', data: entries },
    { code: 200, data: entries },
  ];
  const service = playService(() => replies.shift());

  expect(resolvePhoneDialCode(countries)).toBe('86');
  expect(await Promise.all([fetchSettings(), fetchSettings()])).toEqual([false, false]);
  expect(await fetchSettings()).toBe(false);
  expect(useAppSettingStore.getState()).toMatchObject({ loaded: false, fetching: false });
  expect([await fetchSettings(), await fetchSettings()]).toEqual([true, true]);
  expect(service).toHaveBeenCalledTimes(3);

  expect([resolvePhoneDialCode(countries), resolvePhoneDialCode(countries, 'US')]).toEqual(['82', '86']);
  expect(resolveApiErrorMessage(77, 'raw', 'zh-Hant')).toBe('繁體');
  expect(resolveApiErrorMessage('77', 'raw', 'zh-Hans')).toBe('English text');
  expect(resolveApiErrorMessage(78, 'raw')).toMatch(/mysterious/);
});
