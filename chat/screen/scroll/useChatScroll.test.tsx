import { act, renderHook } from '@testing-library/react-native';
import type { FlatList, LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';

import type { BotMessageBlock } from '@/chat/engine/blocks';

import { useChatScroll } from './useChatScroll';

const VIEWPORT = 700;

/** A conversation of the given height, seen at its end. */
function open(contentHeight = 2000, viewport = VIEWPORT) {
  const scrolls: [animated: boolean, y?: number][] = [];
  const follower = { follow: jest.fn(), stop: jest.fn(), isEngaged: () => false };
  const isGeneratingRef = { current: true };
  const { result } = renderHook(() =>
    useChatScroll({
      isGeneratingRef,
      follower,
      scrollToBottomImpl: (animated, y) => {
        scrolls.push([animated, y]);
        return true;
      },
    }),
  );
  let height = contentHeight;
  const event = (y: number, velocity = 0) =>
    ({
      nativeEvent: {
        contentOffset: { x: 0, y },
        contentSize: { width: 390, height },
        layoutMeasurement: { width: 390, height: viewport },
        velocity: { x: 0, y: velocity },
      },
    }) as NativeSyntheticEvent<NativeScrollEvent>;
  const rows = { areLaidOut: true, height: 200 };
  result.current.rowsRef.current = {
    isLaidOut: () => rows.areLaidOut,
    measured: () => ({ height: rows.height, listTop: 100 }),
    movedAt: () => 0,
  };
  const layOut = (width: number, listHeight = viewport) =>
    act(() =>
      result.current.onListLayout({ nativeEvent: { layout: { width, height: listHeight } } } as LayoutChangeEvent),
    );
  const view = {
    rows,
    result,
    scrolls,
    follower,
    isGeneratingRef,
    layOut,
    scrollTo: (distanceFromBottom: number) =>
      act(() => result.current.onScroll(event(height - viewport - distanceFromBottom))),
    drag: (distanceFromBottom: number, velocity = 0) =>
      act(() => {
        const y = height - viewport - distanceFromBottom;
        result.current.onScrollBeginDrag();
        result.current.onScroll(event(y));
        result.current.onScrollEndDrag(event(y, velocity));
      }),
    grow: (by: number) => {
      height += by;
      act(() => result.current.onContentSizeChange(390, height));
    },
  };
  layOut(390);
  view.scrollTo(0);
  view.grow(0);
  return view;
}

const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each([
  [600, 120, false],
  [600, 121, true],
  [1000, 180, false],
  [1000, 181, true],
])('in a view of %i points, a place %i points from the end counts as away: %s', (viewport, distance, isAway) => {
  const view = open(4000, viewport);
  view.scrollTo(distance);
  expect(view.result.current.userScrolled).toBe(isAway);
});

test('a drag takes the list over until the person is back at its end', () => {
  const view = open();
  view.drag(25);
  expect(view.result.current.userScrolled).toBe(true);
  expect(view.follower.stop).toHaveBeenCalled();
  view.grow(100);
  expect(view.follower.follow).not.toHaveBeenCalled();

  view.drag(24, 0.05);
  expect(view.result.current.userScrolled).toBe(true);
  act(() => view.result.current.onMomentumScrollEnd());
  expect(view.result.current.userScrolled).toBe(false);
});

test('growth is followed while an answer is written, except for panels, and up to a cap', () => {
  const view = open();
  view.grow(2);
  expect(view.follower.follow).not.toHaveBeenCalled();
  view.grow(1);
  expect(view.follower.follow).toHaveBeenLastCalledWith(1303, 1300);

  act(() => view.result.current.suppressAutoScroll());
  view.grow(50);
  expect(view.follower.follow).toHaveBeenCalledTimes(1);
  pass(350);
  view.isGeneratingRef.current = false;
  view.grow(50);
  expect(view.follower.follow).toHaveBeenCalledTimes(1);

  view.isGeneratingRef.current = true;
  view.drag(0);
  view.grow(524);
  expect(view.follower.follow).toHaveBeenCalledTimes(2);
  view.grow(1);
  expect(view.follower.follow).toHaveBeenCalledTimes(2);
  expect(view.result.current.userScrolled).toBe(true);
});

test('the first answer of a chat is followed as far as any other, also when the chat gets its name', () => {
  const view = open(400, 0);
  act(() => view.result.current.scrollToStickyTurn(0));
  view.grow(100);
  view.layOut(390, VIEWPORT);
  view.grow(100);
  pass(2000);
  act(() => view.result.current.resetUserScroll(true));
  view.grow(524);
  expect(view.result.current.userScrolled).toBe(false);
  view.grow(1);
  expect(view.result.current.userScrolled).toBe(true);
});

test('a new question is lifted once the content has come to rest, with room for its answer', () => {
  const view = open();
  act(() => view.result.current.scrollToStickyTurn(2));
  expect(view.result.current.lastTurnMinHeight).toBe(309);
  view.grow(400);
  pass(59);
  view.grow(10);
  pass(59);
  expect(view.scrolls).toEqual([]);
  pass(1);
  expect(view.scrolls).toEqual([[true, 1710]]);
  view.scrollTo(300);
  expect(view.result.current.userScrolled).toBe(false);
  pass(200);
  view.scrollTo(300);
  expect(view.result.current.userScrolled).toBe(true);

  act(() => view.result.current.scrollToBottom(true, true));
  expect(view.result.current).toMatchObject({ userScrolled: false, lastTurnMinHeight: 0 });
  pass(50);
  expect(view.scrolls.slice(1)).toEqual([
    [false, undefined],
    [true, undefined],
  ]);
});

test('the end of an answer settles the view, unless it stands there already', () => {
  const view = open();
  act(() => view.result.current.onAnswerEnd());
  pass(1200);
  expect(view.scrolls).toEqual([]);
  view.isGeneratingRef.current = false;
  act(() => view.result.current.onAnswerEnd());
  view.grow(80);
  pass(250);
  expect(view.scrolls).toEqual([[true, 1380]]);
});

test('a chat that opens at its end stays there while its rows get their true height and its cards load', () => {
  const view = open();
  view.isGeneratingRef.current = false;
  act(() => view.result.current.scrollToBottom(false));
  pass(20);
  view.scrollTo(0);
  view.grow(500);
  pass(20);
  expect(view.scrolls).toEqual([
    [false, 1300],
    [false, 1800],
  ]);
  pass(4000);
  view.grow(500);
  pass(20);
  expect(view.scrolls.slice(2)).toEqual([[false, 2300]]);
  pass(5000);
  view.grow(500);
  pass(20);
  expect(view.scrolls).toHaveLength(3);
});

test('a question from far up is followed to the end, however wrong the guessed heights were', () => {
  const view = open();
  view.drag(1300);
  view.rows.areLaidOut = false;
  act(() => view.result.current.scrollToStickyTurn(20));
  pass(1600);
  view.grow(2000);
  view.scrollTo(2000);
  pass(20);
  expect(view.scrolls).toEqual([
    [false, 1300],
    [false, 3300],
  ]);
  expect([view.result.current.userScrolled, view.result.current.hasArrived()]).toEqual([false, false]);

  view.rows.areLaidOut = true;
  pass(400);
  view.grow(50);
  expect(view.follower.follow).toHaveBeenLastCalledWith(3350, 3300);
});

test('a message is brought into view, if there is one', () => {
  const view = open();
  const scrollToIndex = jest.fn();
  view.result.current.listRef.current = { scrollToIndex } as unknown as FlatList<BotMessageBlock>;
  const messages = [{ blockId: 'a' }, { blockId: 'b' }] as BotMessageBlock[];
  const onDone = jest.fn();
  expect(view.result.current.scrollToBlockId('c', messages, true, onDone)).toBe(false);
  expect(view.result.current.scrollToBlockId('b', messages, true, onDone)).toBe(true);
  pass(20);
  view.scrollTo(900);
  pass(30);
  const place = { index: 1, viewPosition: 0.35 };
  expect(scrollToIndex.mock.calls).toEqual([[{ ...place, animated: true }]]);
  expect(onDone).toHaveBeenCalledTimes(1);

  // The rows above it get their true height.
  view.grow(300);
  pass(20);
  expect(scrollToIndex).toHaveBeenLastCalledWith({ ...place, animated: false });
  pass(400);
  expect(view.result.current.userScrolled).toBe(true);
  view.grow(300);
  pass(20);
  expect(scrollToIndex).toHaveBeenCalledTimes(2);

  view.rows.height = 500;
  view.result.current.scrollToBlockId('b', messages);
  pass(20);
  expect(scrollToIndex).toHaveBeenLastCalledWith({ index: 1, animated: true, viewPosition: 0, viewOffset: 100 });
});

test('another width brings the end back, not while the person reads elsewhere', () => {
  const view = open();
  view.layOut(700);
  pass(250);
  expect(view.scrolls).toEqual([
    [false, undefined],
    [false, undefined],
  ]);
  view.drag(300);
  view.layOut(390);
  pass(250);
  expect(view.scrolls).toHaveLength(2);
});
