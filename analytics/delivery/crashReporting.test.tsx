const mockSentry = {
  init: jest.fn(),
  setTag: jest.fn(),
  setUser: jest.fn(),
  reactNavigationIntegration: (options: object) => options,
};
jest.mock('@sentry/react-native', () => mockSentry);
const mockConstants = { expoConfig: {} };
jest.mock('expo-constants', () => ({
  ...jest.requireActual('expo-constants'),
  __esModule: true,
  default: mockConstants,
}));
jest.mock('expo-application', () => ({ nativeBuildVersion: '77' }));
const mockUpdates = { isEnabled: false, isEmbeddedLaunch: true, updateId: null as string | null, manifest: {} };
jest.mock('expo-updates', () => mockUpdates);

function start(extra: Record<string, string>) {
  jest.clearAllMocks();
  mockConstants.expoConfig = { slug: 'velta', version: '1.4.0', extra };
  let reporting!: typeof import('./crashReporting');
  jest.isolateModules(() => {
    reporting = require('./crashReporting') as typeof import('./crashReporting');
  });
  reporting.initSentry();
  return reporting;
}
const tags = () => Object.fromEntries(mockSentry.setTag.mock.calls as [string, string][]);
const crashReportUrl = 'https://key@crash.example/1';

test('without an address nothing starts', () => {
  const { setSentryUser } = start({ appEnv: 'production', crashReportUrl: '' });
  setSentryUser('42');
  expect(mockSentry.init).not.toHaveBeenCalled();
  expect(mockSentry.setUser).not.toHaveBeenCalled();
});

test.each([
  ['production', { dsn: crashReportUrl, enabled: true, tracesSampleRate: 0.2 }],
  ['staging', { dsn: crashReportUrl, enabled: true, tracesSampleRate: 0.5 }],
  ['development', { dsn: undefined, enabled: false, tracesSampleRate: 1 }],
])('in %s', (appEnv, options) => {
  const { initSentry, setSentryUser } = start({ appEnv, crashReportUrl });
  initSentry();
  expect(mockSentry.init).toHaveBeenCalledTimes(1);
  expect(mockSentry.init.mock.calls[0][0]).toMatchObject({
    ...options,
    environment: appEnv,
    release: 'velta@1.4.0+77',
  });
  expect(tags()).toEqual({ client: 'derized_uzivar', release_channel: 'unknown' });
  setSentryUser('42');
  setSentryUser('');
  expect(mockSentry.setUser.mock.calls).toEqual([[{ id: '42' }], [null]]);
});

test('reports tell which update runs', () => {
  Object.assign(mockUpdates, { isEnabled: true });
  start({ crashReportUrl });
  expect(Object.values(tags())).toContain('not applicable for embedded updates');

  Object.assign(mockUpdates, {
    isEmbeddedLaunch: false,
    updateId: 'u1',
    manifest: { metadata: { updateGroup: 'g1' }, extra: { expoClient: { owner: 'team' } } },
  });
  start({ crashReportUrl, otaBaseUrl: 'https://updates.example/ota' });
  expect(Object.values(tags())).toEqual(
    expect.arrayContaining(['u1', 'false', 'g1', 'https://updates.example/accounts/team/projects/rizuvad/updates/g1']),
  );
});

test.each(['beforeBreadcrumb', 'beforeSend', 'beforeSendTransaction'])('%s takes the values out of queries', (hook) => {
  start({ appEnv: 'production', crashReportUrl });
  const note = (query: string) => ({ message: `GET /search${query} failed`, data: { arguments: [{ url: query }] } });
  expect(mockSentry.init.mock.calls[0][0][hook](note('?q=my+divorce&cursor=2'))).toEqual(note('?q=&cursor='));
});
