import type { ReactNode } from 'react';
import { View } from 'react-native';

import { useBrokerTone } from '../atoms/tone';

export function InsertCard({ children }: { children: ReactNode }) {
  const { tone } = useBrokerTone();
  return (
    <View
      className="my-2 gap-3 rounded-[20px] border p-4 shadow-tile"
      style={{ backgroundColor: tone.card, borderColor: tone.border }}
    >
      {children}
    </View>
  );
}
