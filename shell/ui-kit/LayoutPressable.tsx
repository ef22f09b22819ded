import type { ReactNode } from 'react';
import { Pressable, type PressableProps, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

export interface LayoutPressableProps extends Omit<PressableProps, 'children'> {
  children?: ReactNode;
  /** With `className` it lays out the inner view; `style` goes to the pressable around it. */
  contentStyle?: StyleProp<ViewStyle>;
  /** Fills the row, as content that stretches does by itself. */
  grow?: boolean;
}

const STRETCH = { flex: 1, minWidth: 0 };

function stretches(contentStyle: StyleProp<ViewStyle>): boolean {
  const { flex, flexGrow, alignSelf } = StyleSheet.flatten(contentStyle) ?? {};
  return flex === 1 || flexGrow === 1 || alignSelf === 'stretch';
}

/** A pressable area whose inner view carries the layout. */
export function LayoutPressable({ children, className, contentStyle, style, grow, ...rest }: LayoutPressableProps) {
  const stretch = grow || stretches(contentStyle) ? STRETCH : undefined;
  return (
    <Pressable {...rest} style={typeof style === 'function' ? (state) => [stretch, style(state)] : [stretch, style]}>
      <View className={className} style={[styles.content, contentStyle]}>
        {children}
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({ content: { pointerEvents: 'box-none' } });
