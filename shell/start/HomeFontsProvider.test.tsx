import { render, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';

import { HomeFontsProvider } from './HomeFontsProvider';

const mockLoads = new Map<string, { resolve: () => void; reject: (error: Error) => void }>();
jest.mock('expo-font', () => ({
  loadAsync: (faces: object) =>
    new Promise<void>((resolve, reject) => mockLoads.set(Object.keys(faces)[0]!, { resolve, reject })),
}));

test('the app opens when each face has come or failed, not before', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation(() => {});
  render(
    <HomeFontsProvider>
      <Text>Hello</Text>
    </HomeFontsProvider>,
  );
  expect(mockLoads.size).toBe(12);
  const [last, broken, ...others] = [...mockLoads.values()];
  broken!.reject(new Error('not found'));
  others.forEach(({ resolve }) => resolve());
  await waitFor(() => expect(warn).toHaveBeenCalledTimes(1));
  expect(screen.queryByText('Hello')).toBeNull();
  last!.resolve();
  expect(await screen.findByText('Hello')).toBeTruthy();
});
