import { loadFacebookKit } from '@/platform/facebookEvents';

import { initFacebookNative, logFacebookCompleteRegistration } from './facebook';

jest.mock('@/platform/facebookEvents', () => ({ loadFacebookKit: jest.fn() }));
const mockExtra = { facebookAppId: ' 123 ', facebookClientToken: ' ' };
jest.mock('expo-constants', () => ({ expoConfig: { extra: mockExtra } }));

test('the kit is loaded only with both settings, and then hears of registrations', () => {
  const calls: unknown[][] = [];
  const noting =
    (name: string) =>
    (...values: unknown[]) =>
      calls.push([name, ...values]);
  (loadFacebookKit as jest.Mock).mockReturnValue({
    Settings: { setAppID: noting('id'), setClientToken: noting('token'), initializeSDK: noting('start') },
    AppEventsLogger: {
      AppEvents: { CompletedRegistration: 'registered' },
      AppEventParams: { RegistrationMethod: 'method' },
      logEvent: noting('event'),
    },
  });
  initFacebookNative();
  logFacebookCompleteRegistration('phone');
  expect(loadFacebookKit).not.toHaveBeenCalled();

  mockExtra.facebookClientToken = 'abc';
  initFacebookNative();
  initFacebookNative();
  logFacebookCompleteRegistration('email');
  logFacebookCompleteRegistration('');
  expect(calls).toEqual([
    ['id', '123'],
    ['token', 'abc'],
    ['start'],
    ['event', 'registered', { method: 'email' }],
    ['event', 'registered'],
  ]);
});
