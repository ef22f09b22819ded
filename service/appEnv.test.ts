const mockExtra: Record<string, unknown> = {};
jest.mock('expo-constants', () => ({ __esModule: true, default: { expoConfig: { extra: mockExtra } } }));

function load(extra: Record<string, unknown>) {
  for (const name of Object.keys(mockExtra)) delete mockExtra[name];
  Object.assign(mockExtra, extra);
  jest.resetModules();
  return require('./appEnv') as typeof import('./appEnv');
}

test.each([
  ['staging', 'staging'],
  ['Staging', 'production'],
  ['dev', 'production'],
  [1, 'production'],
  [undefined, 'production'],
])('a build marked %j belongs to %s', (appEnv, env) => {
  expect(load({ appEnv }).getAppEnv()).toBe(env);
});

test('only the general gateway and the content platform have internal addresses', () => {
  const { getApiUrl, getApiUrlVelta, getVeltaUrl } = load({
    apiUrl: 'https://api',
    gatewayUrlTest: 'https://gateway.test',
    gatewayInternalUrl: 'http://gateway',
    contentInternalUrl: 'http://content/api',
  });
  // Plain Node, where this test runs, is a server process.
  expect([getVeltaUrl('production'), getApiUrl('production'), getApiUrlVelta('staging')]).toEqual([
    'https://api',
    'http://gateway',
    'http://content/api',
  ]);
  expect(getApiUrl('development')).toBe('https://gateway.test');
});

test('the local service takes the place of both', () => {
  const { getApiUrl, getVeltaUrl } = load({ localService: 'http://localhost:8080' });
  expect([getApiUrl('production'), getVeltaUrl('production')]).toEqual(Array(2).fill('http://localhost:8080'));
});
