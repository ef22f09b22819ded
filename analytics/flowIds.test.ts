import { createBindFlowId, peekPendingAuthProFlowId, resolveAccountState, setPendingAuthProFlow } from './flowIds';

test('a flow id tells when it was made', () => {
  expect(createBindFlowId(1767225600000)).toMatch(new RegExp(`^bf_${(1767225600000).toString(36)}_[0-9a-z]{1,8}$`));
});

test.each([
  [{ isLoggedIn: false, status: 'bound' }, 'guest'],
  [{ isLoggedIn: true, status: 'bound', statusFailed: true }, 'status_unknown'],
  [{ isLoggedIn: true, status: 'bound', accountType: 'paper' as const }, 'bound_paper'],
  [{ isLoggedIn: true, status: 'bound' }, 'bound_live'],
  [{ isLoggedIn: true, status: 'loading' }, 'unbound'],
])('%j is %s', (input, state) => {
  expect(resolveAccountState(input)).toBe(state);
});

test('the waitlist visit before a sign-in is kept for half an hour', () => {
  setPendingAuthProFlow({ pro_flow_id: 'pf_1' }, 0);
  expect(peekPendingAuthProFlowId(1_800_000)).toBe('pf_1');
  expect(peekPendingAuthProFlowId(1_800_001)).toBeUndefined();
  expect(peekPendingAuthProFlowId(0)).toBeUndefined();
});
