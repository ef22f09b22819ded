/*
 * Runs the silent, stepwise and manual update paths, and the diagnostics beside them, against a
 * fake expo-updates. Tests change what the fake's check replies or whether it is enabled, then
 * read the result and, in some cases, which calls reached the fake.
 */
import { checkForOtaUpdate, fetchOtaUpdate, prepareManualOtaUpdate, runSilentOtaFetch } from './otaUpdates';
import { buildOtaManifestRequestHeaders, probeOtaHealth, probeOtaManifest } from './updates/otaDiagnostics';

/**
 * Jest lifts jest.mock above the imports, and its factory may refer to this object because the
 * name starts with mock.
 */
const mockUpdates = {
  isEnabled: true,
  updateId: 'u1',
  runtimeVersion: '1.4.0',
  checkForUpdateAsync: jest.fn(),
  fetchUpdateAsync: jest.fn(async () => ({ isNew: true })),
};
jest.mock('expo-updates', () => mockUpdates);

beforeEach(() => {
  mockUpdates.isEnabled = true;
  mockUpdates.checkForUpdateAsync.mockResolvedValue({ isAvailable: true });
});

test('one silent download runs at a time', async () => {
  // The first call sets its flag before it awaits anything, so the second sees it and gives false.
  // The third call gives true because the flag is cleared again.
  expect(await Promise.all([runSilentOtaFetch(), runSilentOtaFetch()])).toEqual([true, false]);
  expect(await runSilentOtaFetch()).toBe(true);
});

test('a roll-back counts in the manual check only', async () => {
  mockUpdates.checkForUpdateAsync.mockResolvedValue({ isAvailable: false, isRollBackToEmbedded: true });
  expect(await runSilentOtaFetch()).toBe(false);
  expect(await checkForOtaUpdate()).toEqual({ kind: 'upToDate' });
  expect(mockUpdates.fetchUpdateAsync).not.toHaveBeenCalled();
  expect(await prepareManualOtaUpdate()).toEqual({ kind: 'available' });
  expect(mockUpdates.fetchUpdateAsync).toHaveBeenCalledTimes(1);
});

test('a build without updates asks nothing, and expects no signature', async () => {
  expect(buildOtaManifestRequestHeaders()).toMatchObject({
    'expo-expect-signature': 'true',
    'expo-current-update-id': 'u1',
  });
  mockUpdates.isEnabled = false;
  const results = await Promise.all([prepareManualOtaUpdate(), checkForOtaUpdate(), fetchOtaUpdate()]);
  // The manual path reports a disabled build as upToDate, the two separate steps as disabled.
  expect(results.map(({ kind }) => kind)).toEqual(['upToDate', 'disabled', 'disabled']);
  expect(mockUpdates.checkForUpdateAsync).not.toHaveBeenCalled();
  expect(buildOtaManifestRequestHeaders()).not.toHaveProperty('expo-expect-signature');
});

// The first message fits both hint patterns; it gets the signing hint because that pattern is
// tested first.
test.each([
  ['500: no Expo-Signature header', /^500: no Expo-Signature header\n\n.*私钥/],
  ['status 400', /^status 400\n\n.*探测/],
  ['offline', /^offline$/],
])('the failure "%s" gets its hint', async (message, text) => {
  mockUpdates.checkForUpdateAsync.mockRejectedValue(new Error(message));
  expect(await prepareManualOtaUpdate()).toEqual({ kind: 'error', message: expect.stringMatching(text) });
});

test('without an update server both probes give status 0', async () => {
  const failed = { ok: false, status: 0 };
  expect(await Promise.all([probeOtaHealth(), probeOtaManifest()])).toMatchObject([failed, failed]);
});
