import { act, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';

import { viewOnDemand } from './useLoadedView';

test('a view that could not be loaded is asked for again, and from then on is there at once', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  const load = jest.fn(async () => Text).mockRejectedValueOnce(new Error('offline'));
  const Label = viewOnDemand(load);
  const first = render(<Label>Gold</Label>);
  await act(() => jest.advanceTimersByTimeAsync(4000));
  expect(screen.queryByText('Gold')).toBeNull();
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(screen.getByText('Gold')).toBeTruthy();

  first.unmount();
  render(<Label>Oil</Label>);
  expect(screen.getByText('Oil')).toBeTruthy();
  await act(async () => {});
});
