const calls: unknown[][] = [];
let failingStep = '';

/** A library whose functions note what they get beside their instance. */
const noting = new Proxy(
  {},
  {
    get:
      (_library, name: string) =>
      (_instance: unknown, ...values: unknown[]) => {
        if (name === failingStep) throw new Error('refused');
        if (!name.startsWith('get')) calls.push([name, ...values]);
      },
  },
);
const mockModules = { app: noting, analytics: noting, crashlytics: noting };
jest.mock('@/platform/firebase', () => ({ loadFirebaseKit: () => mockModules }));
const mockConstants = { executionEnvironment: '', expoConfig: { version: '1.4.0', extra: { appEnv: 'staging' } } };
jest.mock('expo-constants', () => mockConstants);

function newProcess(executionEnvironment = 'bare', failing = '') {
  jest.resetModules();
  calls.length = 0;
  failingStep = failing;
  mockConstants.executionEnvironment = executionEnvironment;
  return require('./firebase') as typeof import('./firebase');
}

test('Firebase starts once, in order, and hears only of what comes after', async () => {
  const firebase = newProcess();
  await firebase.logFirebaseScreenView('too_early');
  await Promise.all([firebase.initFirebaseNative(), firebase.initFirebaseNative()]);
  await firebase.logFirebaseScreenView('app_home');
  await firebase.recordFirebaseError(404, 'while loading');
  expect(calls).toEqual([
    ['setCrashlyticsCollectionEnabled', true],
    ['setAttributes', { app_env: 'staging', app_version: '1.4.0' }],
    ['setAnalyticsCollectionEnabled', true],
    ['setUserProperty', 'app_env', 'staging'],
    ['logEvent', 'app_open', { app_env: 'staging' }],
    ['logScreenView', { screen_name: 'app_home', screen_class: 'app_home' }],
    ['log', 'while loading'],
    ['recordError', new Error('404')],
  ]);
});

test('a failed step leaves it off, and so does the preview client', async () => {
  const failed = newProcess('bare', 'setAttributes');
  await expect(failed.initFirebaseNative()).rejects.toThrow('refused');
  await failed.logFirebaseScreenView('app_home');
  expect(calls).toEqual([['setCrashlyticsCollectionEnabled', true]]);

  const preview = newProcess('storeClient');
  await preview.initFirebaseNative();
  await preview.logFirebaseScreenView('app_home');
  expect(calls).toEqual([]);
});
