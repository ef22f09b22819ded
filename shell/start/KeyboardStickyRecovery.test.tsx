import { render } from '@testing-library/react-native';
import { AppState, Keyboard } from 'react-native';
import { KeyboardEvents, useKeyboardContext } from 'react-native-keyboard-controller';

import { KeyboardStickyRecovery } from './KeyboardStickyRecovery';

test('a keyboard that is gone lifts nothing any more, 350 ms after the last sign of it', () => {
  jest.useFakeTimers();
  const signs: (() => void)[] = [];
  const listen = (...args: unknown[]) => {
    signs.push(() => (args[1] as (state: string) => void)('active'));
    return { remove: () => {} } as never;
  };
  jest.spyOn(Keyboard, 'addListener').mockImplementation(listen);
  jest.spyOn(KeyboardEvents, 'addListener').mockImplementation(listen);
  jest.spyOn(AppState, 'addEventListener').mockImplementation(listen);
  const visible = jest.spyOn(Keyboard, 'isVisible').mockReturnValue(false);
  const { reanimated } = useKeyboardContext();
  const resets = () => jest.mocked(reanimated.height.set).mock.calls.length;

  render(<KeyboardStickyRecovery />);
  expect(signs).toHaveLength(3);
  signs.forEach((sign) => {
    sign();
    jest.advanceTimersByTime(200);
  });
  expect(resets()).toBe(0);
  jest.advanceTimersByTime(150);
  expect(resets()).toBe(1);

  visible.mockReturnValue(true);
  signs[0]!();
  jest.advanceTimersByTime(1000);
  expect(resets()).toBe(1);
});
