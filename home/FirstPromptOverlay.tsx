import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';

import { useLocaleStore } from '@/i18n/localeStore';
import { startCopy } from '@/onboarding/startCopy';
import { useContentFrame } from '@/shell/ui-kit/contentFrame';
import { pressOnce } from '@/shell/ui-kit/PressShield';
import { useCloseOnBack } from '@/shell/ui-kit/useCloseOnBack';
import { useIsScreenFocused } from '@/shell/ui-kit/useIsScreenFocused';

import { FirstPrompt } from './FirstPrompt';
import { dismissFirstPrompt } from './firstPromptOffer';

const DOCK_GAP = 18;
/** White text needs more than the dim layer where the feed beneath is white. */
const SHADE = ['rgba(18,20,28,0)', 'rgba(18,20,28,0.3)', 'rgba(18,20,28,0.3)'] as const;
const SHADE_STOPS = [0.1, 0.55, 1] as const;

interface FirstPromptOverlayProps {
  topInset: number;
  composerHeight: number;
  /** Until then its height is a guess, and the prompts would jump. */
  composerMeasured: boolean;
  onSend: (prompt: string) => Promise<unknown>;
}

/** The first visit of home: a mask between feed and composer, and the first prompts above both. */
export function FirstPromptOverlay({ topInset, composerHeight, composerMeasured, onSend }: FirstPromptOverlayProps) {
  const locale = useLocaleStore((state) => state.locale);
  const { left, right } = useContentFrame();
  const [room, setRoom] = useState(0);
  const [height, setHeight] = useState(0);
  useCloseOnBack(useIsScreenFocused(), dismissFirstPrompt);
  return (
    <>
      <View style={[StyleSheet.absoluteFill, { zIndex: 19 }]}>
        <View style={[StyleSheet.absoluteFill, { backgroundColor: 'rgba(18, 20, 28, 0.18)' }]} />
        <LinearGradient colors={SHADE} locations={SHADE_STOPS} style={StyleSheet.absoluteFill} />
        <Pressable
          role="button"
          accessibilityLabel={startCopy(locale).later}
          onPress={pressOnce(dismissFirstPrompt)}
          style={[StyleSheet.absoluteFill, { bottom: composerHeight }]}
        />
      </View>
      <View
        pointerEvents="box-none"
        style={{
          position: 'absolute',
          top: topInset,
          left: 0,
          right: 0,
          bottom: composerHeight + DOCK_GAP,
          paddingLeft: left,
          paddingRight: right,
          justifyContent: 'flex-end',
          zIndex: 22,
          opacity: composerMeasured ? 1 : 0,
        }}
      >
        <ScrollView
          onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height)}
          onContentSizeChange={(_width, contentHeight) => setHeight(contentHeight)}
          showsVerticalScrollIndicator={false}
          // A press beside the prompts reaches the mask, unless a finger has to scroll them.
          pointerEvents={height > room + 1 ? 'auto' : 'box-none'}
          style={styles.scroll}
          contentContainerStyle={styles.content}
        >
          <FirstPrompt onSend={onSend} />
        </ScrollView>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  // Down to the composer, so that the last prompt's shadow is not cut off.
  scroll: { flexGrow: 0, marginBottom: -DOCK_GAP },
  content: { paddingBottom: DOCK_GAP, pointerEvents: 'box-none' },
});
