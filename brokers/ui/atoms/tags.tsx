import { Text, View } from 'react-native';

import { useBrokerTone } from './tone';

export const Badge = ({ label, color, bg }: { label: string; color: string; bg: string }) => (
  <View className="px-1.5 py-0.5" style={{ borderRadius: 5, backgroundColor: bg }}>
    <Text numberOfLines={1} className="font-geist-semibold" style={{ fontSize: 10.5, lineHeight: 14, color }}>
      {label}
    </Text>
  </View>
);

export function AccessTag({ label, trade }: { label: string; trade: boolean }) {
  const { tone } = useBrokerTone();
  return <Badge label={label} color={trade ? tone.live : tone.mute} bg={trade ? tone.liveSoft : tone.chip} />;
}
