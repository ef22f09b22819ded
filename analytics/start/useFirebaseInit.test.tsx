import { act, renderHook } from '@testing-library/react-native';

import { pushLibrary } from '@/platform/testPush';
import { useAuthStore } from '@/session/authStore';
import { createOnboardingProgress, type OnboardingProgress } from '@/session/onboarding/onboardingModel';
import { useOnboardingStore } from '@/session/onboarding/onboardingStore';

import { useFirebaseInit } from './useFirebaseInit';

test.each<[string, Partial<OnboardingProgress> | null, { asked: number; read: number }]>([
  ['without an onboarding on this device is asked', null, { asked: 1, read: 0 }],
  ['who has finished it is not asked again', { completed: true }, { asked: 0, read: 1 }],
  ['in its middle is left to it', {}, { asked: 0, read: 0 }],
  ['who has allowed them there gets them', { notificationStatus: 'granted' }, { asked: 0, read: 1 }],
])('pushes: a user %s', async (_case, progress, expected) => {
  jest.clearAllMocks();
  // With a permission the registration would happen only once for all cases.
  pushLibrary.requestPermissionsAsync.mockResolvedValue({ granted: false, canAskAgain: true });
  useAuthStore.setState({ hydrated: true, userId: '42' });
  useOnboardingStore.setState({
    userId: '42',
    ready: true,
    progress: progress && { ...createOnboardingProgress(), ...progress },
  });
  renderHook(useFirebaseInit);
  await act(() => new Promise((resolve) => setTimeout(resolve)));
  expect({
    asked: pushLibrary.requestPermissionsAsync.mock.calls.length,
    read: pushLibrary.getPermissionsAsync.mock.calls.length,
  }).toEqual(expected);
});
