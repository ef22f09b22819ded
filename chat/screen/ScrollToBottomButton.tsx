import { Pressable, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';

import { useContentFrame } from '@/shell/contentFrame';
import { useIsDarkMode } from '@/shell/theme';

interface ScrollToBottomButtonProps {
  /** Distance from the bottom edge of the conversation. */
  bottom: number;
  onPress: () => void;
}

export function ScrollToBottomButton({ bottom, onPress }: ScrollToBottomButtonProps) {
  const isDark = useIsDarkMode();
  const { left, width } = useContentFrame();
  return (
    <View className="items-center" style={{ position: 'absolute', bottom, left, width, pointerEvents: 'box-none' }}>
      <Pressable
        role="button"
        accessibilityLabel="Scroll to bottom"
        hitSlop={8}
        onPress={onPress}
        className="size-10 items-center justify-center rounded-full active:opacity-80"
        style={{ backgroundColor: isDark ? '#ffffff' : '#000000', boxShadow: '0px 4px 14px rgba(16,18,24,0.18)' }}
      >
        <Svg width={20} height={20} viewBox="0 0 24 24" fill="none" aria-hidden>
          <Path
            d="M12 5v14M6 13l6 6 6-6"
            stroke={isDark ? '#000000' : '#ffffff'}
            strokeWidth={2}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        </Svg>
      </Pressable>
    </View>
  );
}
