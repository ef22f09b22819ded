import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { KeyboardGestureArea, KeyboardStickyView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { CHAT_INPUT_NATIVE_ID, useSoftKeyboardStickyOffset } from '@/composer/promptInputInsets';

import { LIST_BOTTOM_GAP } from './scroll/insets';

interface ChatLayeredLayoutProps {
  list: ReactNode;
  input: ReactNode;
  /** A drag that begins this far above the keyboard already moves it. */
  inputBarHeight?: number;
  textInputNativeID?: string;
}

/** The conversation fills the screen; the composer floats over its end and rides on the keyboard. */
export function ChatLayeredLayout({
  list,
  input,
  inputBarHeight = 0,
  textInputNativeID = CHAT_INPUT_NATIVE_ID,
}: ChatLayeredLayoutProps) {
  const { bottom } = useSafeAreaInsets();
  const opened = useSoftKeyboardStickyOffset(Math.max(bottom - LIST_BOTTOM_GAP, 0));
  return (
    <View className="flex-1">
      <KeyboardGestureArea
        interpolator="linear"
        offset={inputBarHeight}
        textInputNativeID={textInputNativeID}
        style={{ flex: 1 }}
      >
        <View style={[StyleSheet.absoluteFill, { zIndex: 0 }]}>{list}</View>
        <KeyboardStickyView
          offset={{ closed: 0, opened }}
          pointerEvents="box-none"
          style={{ position: 'absolute', left: 0, right: 0, bottom: 0, zIndex: 1 }}
        >
          {input}
        </KeyboardStickyView>
      </KeyboardGestureArea>
    </View>
  );
}
