import { captureException } from '@sentry/react-native';

/** The messages of what a test has sent to crash reporting. */
export const crashReports = () => jest.mocked(captureException).mock.calls.map(([error]) => (error as Error).message);
