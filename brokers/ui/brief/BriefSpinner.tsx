import { ActivityIndicator, View } from 'react-native';

import { useBrokerTone } from '../atoms/tone';

export function BriefSpinner() {
  const { tone } = useBrokerTone();
  return (
    <View className="min-h-[140px] items-center justify-center">
      <ActivityIndicator color={tone.mute} />
    </View>
  );
}
