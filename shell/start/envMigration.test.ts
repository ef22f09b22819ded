import AsyncStorage from '@react-native-async-storage/async-storage';

import { resetSecureStore, secureItems } from '@/platform/testSecureStore';

import { maybeApplyEnvMigration, shouldApplyEnvMigration } from './envMigration';

const mockUpdates = {
  isEnabled: true,
  isEmbeddedLaunch: true,
  channel: 'staging',
  checkForUpdateAsync: jest.fn(),
  fetchUpdateAsync: jest.fn(),
  reloadAsync: jest.fn(),
};
jest.mock('expo-updates', () => mockUpdates);
jest.mock('expo-constants', () => ({
  __esModule: true,
  default: { expoConfig: { extra: { appEnv: 'staging', defaultOtaChannel: 'staging' } } },
}));

const ENV_KEY = '@velta_native/persisted_app_env';

beforeEach(async () => {
  for (const call of [mockUpdates.checkForUpdateAsync, mockUpdates.fetchUpdateAsync, mockUpdates.reloadAsync]) {
    call.mockReset();
  }
  Object.assign(mockUpdates, { isEnabled: true, isEmbeddedLaunch: true, channel: 'staging' });
  mockUpdates.checkForUpdateAsync.mockResolvedValue({ isAvailable: false });
  resetSecureStore({ velta_native_token: 'token-42' });
  await AsyncStorage.clear();
  await AsyncStorage.multiSet([
    [ENV_KEY, 'staging'],
    ['@velta_native/user_profile:42', '{}'],
    ['@velta_native/privacy_policy_agree:42', 'true'],
    ['@velta_native/locale', 'en'],
  ]);
});

const signedIn = () => secureItems.has('velta_native_token');
const storedKeys = async () => [...(await AsyncStorage.getAllKeys())].sort();

test.each([
  // channel of the installed package, embedded code, last start, configured, result
  ['production', true, 'staging', 'staging', true],
  ['staging', true, 'production', 'staging', true],
  ['staging', false, 'production', null, true],
  ['staging', true, 'production', null, false],
  [' ', false, null, 'staging', false],
  ['staging', false, 'staging', 'staging', false],
])('channel %j, embedded %s, from %s to %s: %s', (channel, isEmbeddedLaunch, persisted, configured, migrate) => {
  Object.assign(mockUpdates, { channel, isEmbeddedLaunch });
  const markers = { appEnv: 'staging', otaChannel: 'staging' } as const;
  expect(shouldApplyEnvMigration(persisted, markers, configured)).toBe(migrate);
});

test('a start in the same environment touches nothing', async () => {
  expect(await maybeApplyEnvMigration()).toBe(false);
  expect([signedIn(), (await storedKeys()).length]).toEqual([true, 4]);
});

test('a build without updates only notes its environment', async () => {
  Object.assign(mockUpdates, { isEnabled: false, channel: 'production' });
  await AsyncStorage.setItem(ENV_KEY, 'production');
  expect(await maybeApplyEnvMigration()).toBe(false);
  expect([signedIn(), await AsyncStorage.getItem(ENV_KEY)]).toEqual([true, 'staging']);
});

test('a mismatch that stays signs the person out once, not at every start', async () => {
  mockUpdates.channel = 'production';
  expect(await maybeApplyEnvMigration()).toBe(false);
  expect(signedIn()).toBe(false);
  expect(await storedKeys()).toEqual(['@velta_native/handled_env_mismatch', '@velta_native/locale', ENV_KEY]);
  expect(await AsyncStorage.getItem(ENV_KEY)).toBe('staging');

  secureItems.set('velta_native_token', 'token-43');
  expect(await maybeApplyEnvMigration()).toBe(false);
  expect(signedIn()).toBe(true);
  expect(mockUpdates.checkForUpdateAsync).toHaveBeenCalledTimes(1);

  // The mismatch goes, and comes back: it is answered again.
  mockUpdates.channel = 'staging';
  await maybeApplyEnvMigration();
  mockUpdates.channel = 'production';
  await maybeApplyEnvMigration();
  expect(signedIn()).toBe(false);
});

test('downloaded code restarts once, with the environment of its channel noted before', async () => {
  Object.assign(mockUpdates, { isEmbeddedLaunch: false, channel: 'production' });
  mockUpdates.checkForUpdateAsync.mockRejectedValue(new Error('offline'));
  mockUpdates.reloadAsync.mockImplementation(async () =>
    expect(await AsyncStorage.getItem(ENV_KEY)).toBe('production'),
  );
  expect([await maybeApplyEnvMigration(), await maybeApplyEnvMigration()]).toEqual([true, false]);
  expect(mockUpdates.reloadAsync).toHaveBeenCalledTimes(1);
});

test.each([
  ['a new version', { isAvailable: true }, { isNew: true }, true],
  ['the way back to the installed code', { isRollBackToEmbedded: true }, { isRollBackToEmbedded: true }, true],
  ['nothing new', { isAvailable: true }, { isNew: false }, false],
])('the update server offers %s', async (_, check, fetched, restarts) => {
  mockUpdates.channel = 'production';
  mockUpdates.checkForUpdateAsync.mockResolvedValue(check);
  mockUpdates.fetchUpdateAsync.mockResolvedValue(fetched);
  expect(await maybeApplyEnvMigration()).toBe(restarts);
  expect(mockUpdates.reloadAsync).toHaveBeenCalledTimes(restarts ? 1 : 0);
});
