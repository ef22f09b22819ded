import { waitFor } from '@testing-library/react-native';

import { playAppState } from '@/platform/testAppState';

import { ensureTrackingTransparencyRequested } from './trackingTransparency';

const mockPermission = {
  getTrackingPermissionsAsync: jest.fn(async () => ({ status: 'undetermined' })),
  requestTrackingPermissionsAsync: jest.fn(),
};
jest.mock('@/platform/trackingPermission', () => ({ loadTrackingPermission: () => mockPermission }));

test('the question waits until the app is in front, and comes once', async () => {
  const changeAppState = playAppState();
  changeAppState('background');
  ensureTrackingTransparencyRequested();
  changeAppState('inactive');
  expect(mockPermission.getTrackingPermissionsAsync).not.toHaveBeenCalled();

  changeAppState('active');
  changeAppState('active');
  ensureTrackingTransparencyRequested();
  await waitFor(() => expect(mockPermission.requestTrackingPermissionsAsync).toHaveBeenCalledTimes(1));
  expect(mockPermission.getTrackingPermissionsAsync).toHaveBeenCalledTimes(1);
});
