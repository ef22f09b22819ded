import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';

import { pressOnce } from '@/shell/ui-kit/PressShield';

import { AndroidBtnInset, MicrophoneIcon, SendArrow, StopSquare } from './promptIcons';
import { promptPalette } from './promptPalette';
import type { PromptAction } from './promptRules';

interface PromptInputActionsProps {
  leadingActions?: ReactNode;
  preMicActions?: ReactNode;
  action: PromptAction;
  isDark: boolean;
  onMicPress: () => void;
  onActionPress: () => void;
}

/** Other buttons take the place of these with a press: the voice bar, and "send" or "stop". */
export function PromptInputActions({
  leadingActions,
  preMicActions,
  action,
  isDark,
  onMicPress,
  onActionPress,
}: PromptInputActionsProps) {
  const palette = promptPalette(isDark);
  const pale = { backgroundColor: palette.button, borderWidth: 1, borderColor: palette.buttonLine };
  const lit = action === 'stop' || action === 'send';
  return (
    <View className="mt-5 flex-row items-center justify-end gap-2.5">
      <View className="mr-auto shrink">{leadingActions}</View>
      <View className="z-10 overflow-visible">{preMicActions}</View>
      <Pressable
        role="button"
        accessibilityLabel="Voice"
        onPress={pressOnce(onMicPress)}
        style={({ pressed }) => [styles.button, pale, pressed && styles.pressed]}
      >
        <AndroidBtnInset />
        <MicrophoneIcon color={palette.icon} />
      </Pressable>
      <Pressable
        role="button"
        accessibilityLabel={action === 'stop' ? '停止思考' : 'Send'}
        disabled={action === 'none'}
        onPress={pressOnce(onActionPress)}
        style={({ pressed }) => [styles.button, lit ? styles.lit : [pale, styles.idle], pressed && styles.pressed]}
      >
        {action === 'send' && (
          <LinearGradient
            colors={['#222222', '#000000']}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 1 }}
            style={StyleSheet.absoluteFill}
          />
        )}
        {!lit && <AndroidBtnInset />}
        <View>{action === 'stop' ? <StopSquare /> : <SendArrow ready={lit} color={palette.placeholder} />}</View>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  button: {
    width: 38,
    height: 38,
    borderRadius: 19,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  lit: { backgroundColor: '#111111' },
  idle: { opacity: 0.68 },
  pressed: { opacity: 0.6 },
});
