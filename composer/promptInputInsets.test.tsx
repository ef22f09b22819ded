import { act, renderHook } from '@testing-library/react-native';
import { DeviceEventEmitter, Keyboard } from 'react-native';

import {
  getPromptInputKeyboardStickyOffset,
  getPromptInputOverlayInset,
  useSoftKeyboardStickyOffset,
} from './promptInputInsets';

test('the composer keeps clear of the navigation bar, but not above a keyboard', () => {
  expect([0, 34].map((inset) => getPromptInputOverlayInset('homeHero', inset))).toEqual([222, 234]);
  expect([0, 34].map((inset) => getPromptInputOverlayInset('chatReply', inset))).toEqual([154, 166]);
  expect(getPromptInputKeyboardStickyOffset(34)).toEqual({ closed: 0, opened: 28 });
});

test('only a keyboard of some height moves the composer', () => {
  const { result } = renderHook(() => useSoftKeyboardStickyOffset(28));
  const show = (height: number) => {
    jest.spyOn(Keyboard, 'isVisible').mockReturnValue(height > 0);
    jest.spyOn(Keyboard, 'metrics').mockReturnValue({ height, screenX: 0, screenY: 0, width: 390 });
    act(() => DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: { height } }));
    return result.current;
  };
  expect([0, 119, 120, 300].map(show)).toEqual([0, 0, 28, 28]);
});
