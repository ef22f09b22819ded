import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';

import { muteConsole } from '@/service/testConsole';
import { crashReports } from '@/session/diagnostics/testCrashReports';

import { ErrorBoundary } from './ErrorBoundary';

test('a piece that throws is reported, and can be drawn again', () => {
  muteConsole({ errors: true });
  let isBroken = true;
  function Piece() {
    if (isBroken) throw new Error('boom');
    return <Text>piece</Text>;
  }
  render(
    <ErrorBoundary testID="notice">
      <Piece />
    </ErrorBoundary>,
  );
  expect(crashReports()).toEqual(['boom']);
  isBroken = false;
  fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  expect(screen.getByText('piece')).toBeTruthy();
});
