import { StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle } from 'react-native-reanimated';

import { useCloseOnBack } from '@/shell/ui-kit/useCloseOnBack';
import { useIsFirstFrameShown } from '@/shell/ui-kit/useIsFirstFrameShown';
import { useIsScreenFocused } from '@/shell/ui-kit/useIsScreenFocused';

import type { AttachViewProps } from '../attachComposer';
import { ATTACH_UI } from '../attachUi';
import { Surface } from '../Surface';
import { kindOfError } from '../uploadErrors';
import { ChatAttachAlbumCard, ChatAttachCameraCard, ChatAttachFileCard } from './optionCards';
import { useOpenProgress } from './useOpenProgress';

const { marginTop, radius, paddingX, paddingY, gap, optionMinHeight } = ATTACH_UI.panel;
const OPENING = { duration: 280, easing: Easing.bezier(0.22, 1, 0.36, 1) };

async function startPick(pick: () => Promise<void>) {
  try {
    await pick();
  } catch (error) {
    console.warn('[attachPicker] pick failed', kindOfError(error));
  }
}

/** The panel that offers camera, album and files. Closed, it stays mounted and takes no height. */
export function ChatAttachOverlay({ attach, isDark = false }: AttachViewProps) {
  const { panelOpen, closePanel, labels, pickCamera, pickImages, pickFiles } = attach;
  useCloseOnBack(useIsScreenFocused() && panelOpen, closePanel);
  const isFirstFrameShown = useIsFirstFrameShown();
  const progress = useOpenProgress(panelOpen, OPENING);
  const pose = useAnimatedStyle(() => {
    const opened = progress.get();
    return {
      opacity: opened,
      marginTop: marginTop * opened,
      transform: [{ translateY: -4 * (1 - opened) }, { scale: 0.98 + 0.02 * opened }],
    };
  });

  return (
    <View
      collapsable={false}
      aria-hidden={!panelOpen}
      // In a browser the keyboard would still reach the cards.
      className={panelOpen ? undefined : 'web:invisible'}
      style={[styles.slot, panelOpen ? styles.open : styles.closed]}
    >
      <Animated.View style={pose}>
        {(isFirstFrameShown || panelOpen) && (
          <Surface isDark={isDark} borderRadius={radius} blurIntensity={28} contentStyle={styles.content}>
            <View style={styles.row}>
              <ChatAttachCameraCard label={labels.camera} isDark={isDark} onPress={() => void startPick(pickCamera)} />
              <ChatAttachAlbumCard label={labels.album} isDark={isDark} onPress={() => void startPick(pickImages)} />
              <ChatAttachFileCard label={labels.file} isDark={isDark} onPress={() => void startPick(pickFiles)} />
            </View>
          </Surface>
        )}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  slot: { width: '100%', paddingHorizontal: 2 },
  open: { pointerEvents: 'box-none' },
  closed: { maxHeight: 0, marginTop: 0, opacity: 0, overflow: 'hidden', pointerEvents: 'none' },
  content: { paddingVertical: paddingY, paddingHorizontal: paddingX },
  row: { flexDirection: 'row', gap, minHeight: optionMinHeight },
});
