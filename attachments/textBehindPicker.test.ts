const mockStored = new Map<string, string>();
jest.mock('@react-native-async-storage/async-storage', () => ({
  getItem: async (key: string) => mockStored.get(key) ?? null,
  setItem: async (key: string, text: string) => void mockStored.set(key, text),
  removeItem: async (key: string) => void mockStored.delete(key),
}));

/** A run of the app, with what the one before has stored. */
function startRun(userId = '42') {
  jest.resetModules();
  require('@/session/credentials').setAuthCredentials({ token: 'token', userId });
  return require('./textBehindPicker') as typeof import('./textBehindPicker');
}

test('an interrupted pick comes back once, in the next run and to the same person', async () => {
  const run = startRun();
  run.keepTextBehindPicker('What is this?', 'camera');
  // The screens can start again beside a pick that is still open.
  expect(await run.takeTextBehindPicker()).toBeUndefined();
  const next = startRun();
  expect(await next.takeTextBehindPicker()).toEqual({ text: 'What is this?', cameraSince: expect.any(Number) });
  expect(await next.takeTextBehindPicker()).toBeUndefined();

  next.keepTextBehindPicker('And this?', 'album');
  expect(await startRun('7').takeTextBehindPicker()).toBeUndefined();
  startRun().keepTextBehindPicker('', 'album');
  expect(await startRun().takeTextBehindPicker()).toEqual({ text: '', cameraSince: undefined });
});
