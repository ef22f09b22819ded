import { ActivityIndicator, View } from 'react-native';

import { useBrokerTone } from './tone';

export function Spinner() {
  const { tone } = useBrokerTone();
  return (
    <View className="min-h-[140px] items-center justify-center">
      <ActivityIndicator color={tone.mute} />
    </View>
  );
}
