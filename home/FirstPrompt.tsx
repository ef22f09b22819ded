import { useRef, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { useLocaleStore } from '@/i18n/localeStore';
import { firstPrompts } from '@/onboarding/firstPrompts';
import { startCopy } from '@/onboarding/startCopy';
import { pressOnce } from '@/shell/ui-kit/PressShield';

import { dismissFirstPrompt, usePendingFirstPrompt } from './firstPromptOffer';

/** Three questions that fit a new person's answers. `onSend` settles when the send has finished. */
export function FirstPrompt({ onSend }: { onSend: (prompt: string) => Promise<unknown> }) {
  const progress = usePendingFirstPrompt();
  const locale = useLocaleStore((state) => state.locale);
  const [sending, setSending] = useState<string>();
  // Two presses can arrive before the pills are drawn disabled.
  const busy = useRef(false);
  if (!progress) return null;

  async function send(prompt: string) {
    if (busy.current) return;
    busy.current = true;
    setSending(prompt);
    try {
      await onSend(prompt);
    } catch (error) {
      console.warn('[onboarding] first prompt failed', error);
    }
    busy.current = false;
    setSending(undefined);
  }

  const copy = startCopy(locale);
  return (
    <View pointerEvents="box-none" className="items-start gap-2 px-5">
      <View className="w-full flex-row items-center justify-between gap-3">
        <Text role="heading" className="shrink font-geist-semibold text-[16px] text-white" style={styles.overBlur}>
          {copy.prompt}
        </Text>
        <Pressable
          role="button"
          hitSlop={8}
          onPress={pressOnce(dismissFirstPrompt)}
          className="min-h-11 min-w-11 items-end justify-center active:opacity-70"
        >
          <Text className="font-geist-medium text-[14px] text-white" style={styles.overBlur}>
            {copy.later}
          </Text>
        </Pressable>
      </View>
      {firstPrompts(progress, locale).map((prompt) => (
        <Pressable
          key={prompt}
          role="button"
          accessibilityLabel={prompt}
          disabled={sending !== undefined}
          onPress={() => void send(prompt)}
          style={({ pressed }) => [styles.pill, pressed && styles.pressed]}
        >
          <Text className="shrink font-geist-medium text-[14px] leading-5 text-home-ink">{prompt}</Text>
          {sending === prompt && <ActivityIndicator size="small" color="#636366" />}
        </Pressable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  overBlur: { textShadowColor: 'rgba(10,12,20,0.55)', textShadowOffset: { width: 0, height: 1 }, textShadowRadius: 6 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 40,
    maxWidth: '100%',
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderRadius: 20,
    backgroundColor: 'rgba(255,255,255,0.96)',
    boxShadow: '0 4px 14px rgba(18,20,28,0.12)',
  },
  pressed: { transform: [{ scale: 0.985 }] },
});
