import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { getAnimatedStyle } from 'react-native-reanimated';
import type { ReactTestRendererJSON } from 'react-test-renderer';

import { ChatConversationFooter, type ChatConversationFooterHandle } from './ChatConversationFooter';

const handle = createRef<ChatConversationFooterHandle>();
const footer = (streamFillerHeight: number) => (
  <ChatConversationFooter ref={handle} streamFillerHeight={streamFillerHeight} />
);
const fillerHeight = () => {
  act(() => jest.advanceTimersByTime(20));
  const [filler] = (screen.toJSON() as ReactTestRendererJSON).children as ReactTestRendererJSON[];
  return getAnimatedStyle(filler as unknown as Parameters<typeof getAnimatedStyle>[0]).height;
};

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a height set by the handle wins until the filler ends, and draws nothing by itself', () => {
  render(footer(0));
  act(() => handle.current?.setFillerHeight(120));
  expect(screen.toJSON()).toBeNull();
  screen.rerender(footer(80));
  expect(fillerHeight()).toBe(120);
  act(() => handle.current?.setFillerHeight(0.4));
  expect(fillerHeight()).toBe(0.4);
  screen.rerender(footer(90));
  expect(fillerHeight()).toBe(90);
  act(() => handle.current?.setFillerHeight(120));
  screen.rerender(footer(0));
  expect(fillerHeight()).toBe(0);
});

test('an error shows only with a way out of it', () => {
  const onRetry = jest.fn();
  render(<ChatConversationFooter lastError="No answer" retryLabel="Regenerate" />);
  expect(screen.toJSON()).toBeNull();
  screen.rerender(<ChatConversationFooter lastError="No answer" retryLabel="Regenerate" onRetry={onRetry} />);
  fireEvent.press(screen.getByRole('button', { name: 'Regenerate' }));
  expect(onRetry).toHaveBeenCalledTimes(1);
});
