import { Pressable, View } from 'react-native';

import { useKeyboardHeight } from '@/service/utils/useKeyboardHeight';
import { useContentFrame } from '@/shell/ui-kit/contentFrame';
import { useIsDarkMode } from '@/shell/ui-kit/theme';

import { ArrowDownIcon } from '../messages/messageIcons';

interface ScrollToBottomButtonProps {
  /** Distance from the bottom edge of the conversation. */
  bottom: number;
  onPress: () => void;
}

export function ScrollToBottomButton({ bottom, onPress }: ScrollToBottomButtonProps) {
  const isDark = useIsDarkMode();
  const { left, width } = useContentFrame();
  const keyboardHeight = useKeyboardHeight();
  return (
    <View
      pointerEvents="box-none"
      className="items-center"
      style={{ position: 'absolute', bottom: bottom + keyboardHeight, left, width }}
    >
      <Pressable
        role="button"
        accessibilityLabel="Scroll to bottom"
        hitSlop={8}
        onPress={onPress}
        className="size-10 items-center justify-center rounded-full active:opacity-80"
        style={{ backgroundColor: isDark ? '#ffffff' : '#000000', boxShadow: '0px 4px 14px rgba(16,18,24,0.18)' }}
      >
        <ArrowDownIcon color={isDark ? '#000000' : '#ffffff'} />
      </Pressable>
    </View>
  );
}
