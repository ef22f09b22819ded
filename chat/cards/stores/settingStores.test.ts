import { textStore } from '@/platform/textStore';

import { useProfileStore } from './profileStore';
import { useSettingStore } from './settingStore';

test.each([
  [{ canView: true, lastFreeDays: -1 }, 11, 'true', 'freeToGo', true],
  [{ canView: true, lastFreeDays: -1 }, 11, 'false', 'notOpenPrivacySwitch', false],
  [{ canView: true, lastFreeDays: 0 }, 11, 'false', 'notDeposit', true],
  [{ canView: false, lastFreeDays: -1 }, 11, 'true', 'notDeposit', false],
  [{ canView: false, lastFreeDays: -1 }, 1, 'true', 'notOpenAccount', false],
  [undefined, 11, 'true', 'notReady', false],
])('access with %j, account status %i and reading "%s" is %s', (canReadMoments, status, value, access, isFull) => {
  const profile = useProfileStore.getState();
  useSettingStore.getState().setSettings([{ key: 'moment:privacy:can:read', value }]);
  profile.setState({
    canReadMoments,
    profilePrivacy: { watchlistVisible: true, yieldVisible: false, momentVisible: true },
    masterAccountStatus: { masterAccountOpenStatus: status },
  });
  expect([profile.auth(), profile.canReadMomentFullInformation()]).toEqual([access, isFull]);
});

test('block settings are read back, and a mere look stores nothing', () => {
  const chosen = { defaultBackTestTimeframe: '3months' };
  const standard = { defaultBackTestTimeframe: '1year' };
  textStore.setItem('setting-storage', JSON.stringify({ chosen, broken: 7 }));
  const { useBlockSettingStore } = require('./blockSettingStore') as typeof import('./blockSettingStore');
  const { getBlockSetting, ensureBlockSetting } = useBlockSettingStore.getState();
  expect(['chosen', 'broken'].map(getBlockSetting)).toEqual([chosen, standard]);
  ensureBlockSetting('new');
  expect(JSON.parse(textStore.getItem('setting-storage')!)).toEqual({ chosen, new: standard });
});
