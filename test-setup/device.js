// In all tests these libraries answer as on a phone that speaks English.
jest.mock('@react-native-async-storage/async-storage', () =>
  require('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);
jest.mock('expo-secure-store', () => require('../platform/testSecureStore').secureStoreLibrary);
jest.mock('expo-notifications', () => require('../platform/testPush').pushLibrary);
jest.mock('expo-localization', () => ({
  getLocales: () => [{ languageTag: 'en-US' }],
  getCalendars: () => [{ timeZone: 'Europe/Berlin' }],
}));
jest.mock('expo-task-manager', () => ({
  defineTask: () => {},
  isAvailableAsync: async () => false,
  isTaskRegisteredAsync: async () => false,
}));
jest.mock('@sentry/react-native', () => ({
  captureException: jest.fn(),
  // A scope takes whatever it is told.
  withScope: (run) => run(new Proxy({}, { get: () => () => {} })),
}));
