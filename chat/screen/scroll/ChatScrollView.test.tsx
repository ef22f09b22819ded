import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { ScrollView, StyleSheet, type ViewStyle } from 'react-native';
import { KeyboardEvents } from 'react-native-keyboard-controller';

import { OnPhone } from '@/shell/testPhone';

import { ChatScrollViewForList, type ChatScrollViewProps, FallbackChatScrollView } from './ChatScrollView';

function moveKeyboard(height: number) {
  const name = height > 0 ? 'keyboardWillShow' : 'keyboardWillHide';
  const listeners = jest.mocked(KeyboardEvents.addListener).mock.calls.filter(([event]) => event === name);
  act(() => listeners.forEach(([, listener]) => listener({ height } as Parameters<typeof listener>[0])));
}

const scrollView = () => screen.UNSAFE_getByType(ScrollView);
const bottomSpace = () => StyleSheet.flatten(scrollView().props.contentContainerStyle as ViewStyle).paddingBottom;

/** Scrolls so that this much of the content lies below the view. */
const scrollAwayFromEnd = (distance: number) =>
  fireEvent.scroll(scrollView(), {
    nativeEvent: {
      contentOffset: { y: 1000 - distance },
      contentSize: { height: 1700 },
      layoutMeasurement: { height: 700 },
    },
  });

test.each<[ChatScrollViewProps['keyboardLiftBehavior'], distance: number, keyboard: number, space: number]>([
  ['whenAtEnd', 20, 300, 284],
  ['whenAtEnd', 21, 300, 10],
  ['whenAtEnd', 0, 20, 10],
  ['always', 500, 300, 284],
  ['never', 0, 300, 10],
])(
  '%s, %i points from the end: a keyboard of %i leaves %i below the content',
  async (behavior, distance, height, space) => {
    render(
      <FallbackChatScrollView
        offset={26}
        keyboardLiftBehavior={behavior}
        contentContainerStyle={{ paddingTop: 5, paddingBottom: 10 }}
      />,
    );
    await act(async () => {});
    scrollAwayFromEnd(distance);
    moveKeyboard(height);
    expect(bottomSpace()).toBe(space);
    moveKeyboard(0);
    expect(bottomSpace()).toBe(10);
  },
);

test('the list, the screen and the follower hold the same handle', async () => {
  const handles = [createRef<ScrollView>(), createRef<ScrollView>()];
  const bindFollower = jest.fn();
  const slots = { ref: handles[0], chatScrollViewRef: handles[1], scrollAnimatedRef: bindFollower };
  render(
    <OnPhone>
      <ChatScrollViewForList {...slots} />
    </OnPhone>,
  );
  await act(async () => {});
  expect(handles[0]?.current).toBeTruthy();
  expect(handles[1]?.current).toBe(handles[0]?.current);
  expect(bindFollower).toHaveBeenCalledWith(handles[0]?.current);
});
