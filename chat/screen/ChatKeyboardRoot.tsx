import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

interface ChatKeyboardRootProps {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** Given by callers whose header floats. The keyboard moves the composer alone, so nothing depends on it. */
  headerHeight?: number;
}

/** Fills the screen beneath a composer that rides on the keyboard. */
export const ChatKeyboardRoot = ({ style, children }: ChatKeyboardRootProps) => (
  <View className="flex-1" style={style}>
    {children}
  </View>
);
