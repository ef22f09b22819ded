import { act, renderHook } from '@testing-library/react-native';
import { DeviceEventEmitter, type ScrollView } from 'react-native';

import { createRefreshSlots } from './feedRules';
import { useProFormInFeed } from './useProFormInFeed';

function showFeed() {
  jest.useFakeTimers();
  const scrollTo = jest.fn();
  const scrollRef = { current: { scrollTo } as unknown as ScrollView };
  const { result } = renderHook(() => useProFormInFeed(scrollRef, { topInset: 100, viewHeight: 800 }));
  return { result, scrollTo, form: result.current.section };
}

test("the floating back button stands in for the open card's own while that is under the header", () => {
  const { result, form } = showFeed();
  const visibleAt = (offset: number) => {
    act(() => result.current.onScrolled(offset));
    return result.current.backVisible;
  };
  act(() => form.onCardFrameChange({ top: 500, height: 600 }));
  expect(visibleAt(600)).toBe(false);
  act(() => form.onFormFlipChange(true));
  expect([452, 453, 919, 920].map(visibleAt)).toEqual([false, true, true, false]);

  act(() => jest.advanceTimersByTime(400));
  expect(result.current.flipSettled).toBe(true);
  act(() => form.onFormFlipChange(false));
  expect(result.current.flipSettled).toBe(false);
});

test('the card is out of view below the screen and under the header', () => {
  const { result, form } = showFeed();
  expect(result.current.cardInView).toBe(true);
  act(() => form.onCardFrameChange({ top: 1000, height: 600 }));
  const inViewAt = (offset: number) => {
    act(() => result.current.onScrolled(offset));
    return result.current.cardInView;
  };
  expect([0, 200, 201, 1499, 1500].map(inViewAt)).toEqual([false, false, true, true, false]);
});

test('a field is lifted above the keyboard, and an invalid one is brought under the header', () => {
  const { result, form, scrollTo } = showFeed();
  act(() => {
    result.current.onScrolled(200);
    form.onFormActiveChange(true);
    form.onRegisterInputRemeasure(() => form.onEnsureInputVisible(520, 40));
    form.onEnsureInputVisible(520, 40);
  });
  act(() => DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: { height: 300.5, screenY: 540 } }));
  expect(result.current.keyboardPadding).toBe(317);
  expect(scrollTo).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(60));
  form.onEnsureInputVisible(473, 40);
  form.onRevealField(123, 40);
  form.onRevealField(-200, 40);
  expect(scrollTo.mock.calls.map(([{ y }]) => y)).toEqual([248, 0]);

  act(() => form.onFormActiveChange(false));
  expect(result.current.keyboardPadding).toBe(0);
});

test('a pull ends at the first failure of a section', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation(() => {});
  const slots = createRefreshSlots();
  slots.skills(() => new Promise(() => {}));
  slots.brief(null);
  slots.pro(() => Promise.reject(new Error('away')));
  await slots.refreshAll();
  expect(warn).toHaveBeenCalledWith('[home-refresh] pull refresh failed', new Error('away'));
});
