import { renderHook } from '@testing-library/react-native';
import { Dimensions } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import {
  type ContentFrame,
  ContentPaneContext,
  FULL_WIDTH,
  getContentFrame,
  SHEET_MAX_WIDTH,
  useContentFrame,
} from './contentFrame';
import { getSplitLayout } from './splitLayout';

const none = { left: 0, right: 0 };

type Case = [string, Parameters<typeof getContentFrame>, Partial<ContentFrame>];

test.each<Case>([
  ['a phone', [390, none], { width: 390, left: 0, right: 0, gutter: 0 }],
  ['beside the side bar', [1200, none, undefined, 300], { width: 720, left: 90, right: 90, gutter: 90 }],
  ['a sheet in a wide window', [1200, none, SHEET_MAX_WIDTH], { width: 600, left: 300, right: 300, gutter: 300 }],
  ['the whole width', [800, { left: 40, right: 20 }, FULL_WIDTH], { width: 740, left: 40, right: 20, gutter: 0 }],
  ['a side bar over a part of the inset', [800, { left: 44, right: 0 }, FULL_WIDTH, 30], { width: 756, left: 14 }],
  ['no room at all', [50, { left: 40, right: 40 }], { width: 0, left: 40, right: 40 }],
])('content frame: %s', (_, args, frame) => {
  expect(getContentFrame(...args)).toMatchObject(frame);
});

test.each([
  ['ends before navigation buttons at the side of the window', 866, 566],
  ['follows the window before the frame of a turned phone does', 411, 614],
])('the column beside the side bar %s', (_, frameWidth, width) => {
  Dimensions.set({
    window: { ...Dimensions.get('window'), width: 914, height: 411 },
    screen: Dimensions.get('screen'),
  });
  const metrics = { frame: { x: 0, y: 0, width: frameWidth, height: 411 }, insets: { ...none, top: 0, bottom: 0 } };
  const { result } = renderHook(() => useContentFrame(), {
    wrapper: ({ children }) => (
      <SafeAreaProvider initialMetrics={metrics}>
        <ContentPaneContext value={{ offsetLeft: 300 }}>{children}</ContentPaneContext>
      </SafeAreaProvider>
    ),
  });
  expect(result.current).toEqual({ width, left: 0, right: 0, gutter: 0 });
});

test('the side bar is permanent from 800 points on', () => {
  expect([799.9, 800].map(getSplitLayout)).toEqual([
    { split: false, sidebarWidth: 0 },
    { split: true, sidebarWidth: 300 },
  ]);
});
