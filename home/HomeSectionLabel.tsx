import type { ReactNode } from 'react';
import { Text, View } from 'react-native';

export function HomeSectionLabel({ title, rightSlot }: { title: string; rightSlot?: ReactNode }) {
  return (
    <View className="w-full flex-row items-center justify-between gap-3 px-5 pb-2 pt-1">
      <Text
        role="heading"
        className="shrink font-geist-bold text-home-section uppercase tracking-[2.4px] text-ink-soft"
      >
        {title}
      </Text>
      {rightSlot}
    </View>
  );
}
