const UNASKED = { granted: false, canAskAgain: true };

/** For tests: takes the place of the notification library, on a phone that has not been asked yet and then allows. */
export const pushLibrary = {
  AndroidImportance: { DEFAULT: 5, MAX: 7 },
  setNotificationChannelAsync: jest.fn(),
  getPermissionsAsync: jest.fn(async () => UNASKED),
  requestPermissionsAsync: jest.fn(async () => ({ granted: true, canAskAgain: true })),
  getDevicePushTokenAsync: jest.fn(async () => ({ type: 'android', data: 'device-1' })),
  addPushTokenListener: jest.fn(),
  scheduleNotificationAsync: jest.fn(),
  getPresentedNotificationsAsync: jest.fn(async (): Promise<unknown[]> => []),
  dismissNotificationAsync: jest.fn(),
  setNotificationHandler: jest.fn(),
  addNotificationReceivedListener: jest.fn(),
  addNotificationResponseReceivedListener: jest.fn(),
  registerTaskAsync: jest.fn(),
};
