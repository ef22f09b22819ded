import { act, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';

import { showGlobalToast } from '@/service/toast/globalToast';
import { OnPhone } from '@/shell/testPhone';

import { QuintaraAccountSheet } from './QuintaraAccountSheet';

// In tests the native driver ends every move at once; the script's own keeps to the clock.
jest.mock('@/platform/nativeDriver', () => ({ HAS_NATIVE_DRIVER: false }));

const onClose = jest.fn();
const onClosed = jest.fn();
const Content = jest.fn(() => <Text>Accounts</Text>);

const sheet = (visible: boolean) => (
  <QuintaraAccountSheet
    {...{ visible, onClose, onClosed }}
    title="Choose"
    closeLabel="Close"
    isDark={false}
    bottomInset={0}
  >
    <Content />
  </QuintaraAccountSheet>
);
const wait = (ms: number) => act(() => void jest.advanceTimersByTime(ms));

/** One finger goes this far in this time, and lets go if the header has taken it. */
function drag(dx: number, dy: number, ms: number) {
  const header = screen.getByTestId('account-sheet-header').props;
  const touch = { touchActive: true, previousPageX: 0, previousPageY: 0, currentPageX: dx, currentPageY: dy };
  const at = (time: number) => ({
    nativeEvent: { touches: [{}] },
    touchHistory: {
      numberActiveTouches: 1,
      indexOfSingleActiveTouch: 0,
      mostRecentTimeStamp: time,
      touchBank: [{ ...touch, currentTimeStamp: time }],
    },
  });
  act(() => {
    header.onStartShouldSetResponderCapture(at(0));
    header.onMoveShouldSetResponderCapture(at(1));
    if (!header.onMoveShouldSetResponder(at(1))) return;
    header.onResponderGrant(at(1));
    header.onResponderMove(at(1 + ms));
    header.onResponderRelease(at(1 + ms));
  });
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
});

test('only a close that runs to its end is told', () => {
  render(sheet(false), { wrapper: OnPhone });
  wait(1000);
  screen.rerender(sheet(true));
  wait(400);
  screen.rerender(sheet(false));
  wait(200);
  screen.rerender(sheet(true));
  wait(1000);
  screen.rerender(sheet(false));
  wait(240);
  expect(screen.getByText('Accounts')).toBeTruthy();
  expect(onClosed).not.toHaveBeenCalled();
  wait(60);
  expect(screen.queryByText('Accounts')).toBeNull();
  expect(onClosed).toHaveBeenCalledTimes(1);
});

test.each([
  { dx: 0, dy: 80, ms: 101, closes: 0 },
  { dx: 0, dy: 81, ms: 1000, closes: 1 },
  { dx: 0, dy: 20, ms: 20, closes: 1 },
  { dx: 0, dy: -200, ms: 20, closes: 0 },
  { dx: 300, dy: 200, ms: 20, closes: 0 },
])('a drag by $dx, $dy in $ms ms closes $closes times, and draws nothing again', ({ dx, dy, ms, closes }) => {
  render(sheet(true), { wrapper: OnPhone });
  wait(400);
  drag(dx, dy, ms);
  wait(1000);
  expect(onClose).toHaveBeenCalledTimes(closes);
  expect(Content).toHaveBeenCalledTimes(1);
});

test('a toast shows in the window of the sheet', () => {
  render(sheet(true), { wrapper: OnPhone });
  act(() => showGlobalToast('Switched'));
  expect(screen.UNSAFE_getByProps({ animationType: 'none' }).findAllByProps({ children: 'Switched' })).not.toEqual([]);
});
