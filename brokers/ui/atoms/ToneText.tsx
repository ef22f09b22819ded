import { Text, type TextProps } from 'react-native';

import { type ToneName, useBrokerTone } from './tone';

interface ToneTextProps extends TextProps {
  tone?: ToneName;
  /** Digits of equal width. */
  tabular?: boolean;
}

export function ToneText({ tone: name = 'ink', tabular, style, ...rest }: ToneTextProps) {
  const { tone } = useBrokerTone();
  return <Text {...rest} style={[{ color: tone[name] }, tabular && { fontVariant: ['tabular-nums'] }, style]} />;
}
