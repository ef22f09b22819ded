import type { ReactNode } from 'react';
import { useWindowDimensions, View } from 'react-native';

const NAME_WIDTH = 84;

interface NameRowProps {
  children: ReactNode;
  /** Stands at the right end, or below the name where it would leave the name too little room. */
  end: ReactNode;
}

/** An account's or a broker's name, which large text never pushes out. */
export function NameRow({ children, end }: NameRowProps) {
  const { fontScale } = useWindowDimensions();
  return (
    <View className="flex-1 flex-row flex-wrap items-center gap-x-2.5 gap-y-1.5">
      <View className="shrink grow" style={{ flexBasis: NAME_WIDTH * fontScale }}>
        {children}
      </View>
      {end && <View className="ml-auto items-end gap-1">{end}</View>}
    </View>
  );
}
