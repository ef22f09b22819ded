import { configureActivationTracking, maybeTrackActivationComplete } from './activation';

const DAY = 86_400_000;

function device(options: { mark?: string; signupAt?: number } = {}) {
  const state = { mark: options.mark ?? null, authState: 'logged_in' as 'logged_in' | 'guest' };
  const track = jest.fn();
  const restart = () =>
    configureActivationTracking({
      store: {
        get: async () => state.mark,
        set: async (mark) => {
          state.mark = mark;
        },
      },
      track,
      getAuthState: () => state.authState,
      getSignupAt: () => options.signupAt,
    });
  restart();
  return { state, track, restart };
}

test('the first answer after a sign-in is reported once per device', async () => {
  const { state, track, restart } = device();
  state.authState = 'guest';
  await maybeTrackActivationComplete(1);
  expect(track).not.toHaveBeenCalled();

  state.authState = 'logged_in';
  await Promise.all([maybeTrackActivationComplete(2), maybeTrackActivationComplete(3)]);
  restart();
  await maybeTrackActivationComplete(4);
  expect(track.mock.calls).toEqual([
    ['activation_complete', { activation_rule: 'v1_client', is_first_activation: true, auth_state: 'logged_in' }],
  ]);
  expect(state.mark).toBe('2');
});

test('days since the sign-up are whole and never negative', async () => {
  const early = device({ signupAt: DAY });
  await maybeTrackActivationComplete(0);
  expect(early.track.mock.calls[0][1]).toMatchObject({ days_since_signup: 0 });
  const late = device({ signupAt: 0 });
  await maybeTrackActivationComplete(3 * DAY - 1);
  expect(late.track.mock.calls[0][1]).toMatchObject({ days_since_signup: 2 });
});

test('a failing storage is not the caller’s concern', async () => {
  const track = jest.fn();
  configureActivationTracking({
    store: { get: () => Promise.reject(new Error('locked')), set: async () => {} },
    track,
    getAuthState: () => 'logged_in',
  });
  await maybeTrackActivationComplete();
  expect(track).not.toHaveBeenCalled();
});
