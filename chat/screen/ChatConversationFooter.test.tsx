import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { StyleSheet } from 'react-native';
import type { ReactTestRendererJSON } from 'react-test-renderer';

import { ChatConversationFooter, type ChatConversationFooterHandle } from './ChatConversationFooter';

const handle = createRef<ChatConversationFooterHandle>();
const footer = (streamFillerHeight: number) => (
  <ChatConversationFooter ref={handle} streamFillerHeight={streamFillerHeight} />
);
const fillerHeight = () => {
  const [filler] = (screen.toJSON() as ReactTestRendererJSON).children as ReactTestRendererJSON[];
  return StyleSheet.flatten(filler?.props.style).height;
};

test('a height set by the handle wins until the filler ends', () => {
  render(footer(0));
  expect(screen.toJSON()).toBeNull();
  act(() => handle.current?.setFillerHeight(120));
  screen.rerender(footer(80));
  expect(fillerHeight()).toBe(120);
  screen.rerender(footer(0));
  expect(screen.toJSON()).toBeNull();
  screen.rerender(footer(80));
  expect(fillerHeight()).toBe(80);
});

test('an error shows only with a way out of it', () => {
  const onRetry = jest.fn();
  render(<ChatConversationFooter lastError="No answer" retryLabel="Regenerate" />);
  expect(screen.toJSON()).toBeNull();
  screen.rerender(<ChatConversationFooter lastError="No answer" retryLabel="Regenerate" onRetry={onRetry} />);
  fireEvent.press(screen.getByRole('button', { name: 'Regenerate' }));
  expect(onRetry).toHaveBeenCalledTimes(1);
});
