import { INSTALL_ATTRIBUTION_KEY, PENDING_INVITE_CODE_KEY } from '@/session/storage/storageKeys';

async function newProcess(stored: [string, string][] = []) {
  jest.resetModules();
  await require('@react-native-async-storage/async-storage').multiSet(stored);
  return {
    ...(require('./signInBinding') as typeof import('./signInBinding')),
    ...(require('../testClient') as typeof import('../testClient')).recordReports(),
  };
}

const ADS = '{"mediaSource":"ads"}';

test.each([
  [' AB12 ', 'OLD', ADS, ['AB12', 'user_share', 'referral', 'ads']],
  ['', 'OLD', '', ['OLD', 'user_share', 'referral', undefined]],
  ['', '', ADS, ['', 'ads', 'ads', 'ads']],
  ['', '', '{"mediaSource":"","campaign":"spring"}', ['', 'app', 'spring', undefined]],
  ['', '', '{broken', ['', 'app', 'native', undefined]],
])('a sign-in with the code "%s", "%s" pending and the origin %s', async (given, pending, origin, expected) => {
  const [invite_code, source_id, source_name, mediaSource] = expected;
  const app = await newProcess([
    [PENDING_INVITE_CODE_KEY, pending],
    [INSTALL_ATTRIBUTION_KEY, origin],
  ]);
  expect(await app.bindSensorsAfterNativeLogin('42', given)).toBe(invite_code);
  expect(app.events).toMatchObject([['login_userSource', { invite_code, source_id, source_name, referral: '' }]]);
  expect(app.events[0]?.[1].install_media_source).toBe(mediaSource);
  expect(app.superProperties.first_touch_source).toBe(mediaSource);
  expect(app.profile).toEqual([{ source_id_client: source_id, source_name_client: source_name }]);
  expect(app.profileOnce).toEqual(invite_code ? [{ invitation_code: invite_code }] : []);
});

test('touches are bound to the profile, the first one for good', async () => {
  const app = await newProcess();
  app.bindNativeAcqProfile({}, null);
  app.bindNativeAcqProfile({ source: 'ads' }, { source: 'mail' });
  expect(app.profile).toEqual([{ acq_first_source: 'ads', acq_last_source: 'mail' }]);
  expect(app.superProperties).toEqual(app.profile[0]);
  expect(app.profileOnce).toEqual([{ first_touch_source: 'ads' }]);
});
