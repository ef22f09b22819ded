import { buildCommonProps, getAuthState, getSessionId } from './session';

const MINUTE = 60_000;

test('a session lives as long as half an hour never passes without an event', () => {
  const first = getSessionId(0);
  expect(getSessionId(29 * MINUTE)).toBe(first);
  expect(getSessionId(58 * MINUTE)).toBe(first);
  const second = getSessionId(88 * MINUTE);
  expect(second).not.toBe(first);
  expect(getSessionId(88 * MINUTE + 1)).toBe(second);
});

test('before the start-up, events count as a guest’s on the website', () => {
  expect(getAuthState()).toBe('guest');
  expect(buildCommonProps()).toEqual({
    platform: 'web',
    locale: 'en',
    environment: 'prod',
    schema_version: '1',
    session_id: expect.any(String),
  });
});

test.each([
  ['a stored session goes on', JSON.stringify({ id: 'stored', ts: 0 }), true],
  ['a broken record counts as none', '{"id":7,"ts":0}', false],
  ['text that is no JSON counts as none', '{', false],
])('%s', (_name, stored, goesOn) => {
  jest.isolateModules(() => {
    const session = require('./session') as typeof import('./session');
    const set = jest.fn(() => {
      throw new Error('full');
    });
    session.configureSessionStore({ get: () => stored, set });
    const id = session.getSessionId(MINUTE);
    expect(id === 'stored').toBe(goesOn);
    expect(session.getSessionId(2 * MINUTE)).toBe(id);
    expect(set).toHaveBeenLastCalledWith('velta_analytics_session', JSON.stringify({ id, ts: 2 * MINUTE }));
  });
});
