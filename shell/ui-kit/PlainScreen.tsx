import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/** Stands at an address whose own screen is still to come. */
export function PlainScreen({ title, children }: { title: string; children?: ReactNode }) {
  const { top, bottom } = useSafeAreaInsets();
  return (
    <View
      className="flex-1 items-center justify-center gap-6 bg-page px-8"
      style={{ paddingTop: top, paddingBottom: bottom }}
    >
      <Text role="heading" className="text-center font-display text-[34px] leading-[42px] text-ink">
        {title}
      </Text>
      {children}
    </View>
  );
}
