import MaskedView from '@react-native-masked-view/masked-view';
import { LinearGradient, type LinearGradientProps } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';

export interface FadedViewProps {
  /** Of these colours, laid from top to bottom, only the alpha counts. */
  colors: LinearGradientProps['colors'];
  locations: readonly [number, number, ...number[]];
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Shows its content as strongly as the gradient is at that height. */
export const FadedView = ({ colors, locations, style, children }: FadedViewProps) => (
  <MaskedView
    style={style}
    maskElement={<LinearGradient colors={colors} locations={locations} style={StyleSheet.absoluteFill} />}
  >
    {children}
  </MaskedView>
);
