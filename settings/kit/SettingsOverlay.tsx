import { type ReactNode, useEffect } from 'react';
import { Modal, Pressable, type StyleProp, View, type ViewStyle } from 'react-native';

import { onBackPress } from '@/platform/backButton';
import { ToastLayer } from '@/service/toast/ToastLayer';
import { useLatest } from '@/service/utils/useLatest';
import { MODAL_SUPPORTED_ORIENTATIONS } from '@/shell/ui-kit/Modal';

interface SettingsOverlayProps {
  visible: boolean;
  /** What a screen reader calls the dialog. */
  name: string;
  /** The backdrop was tapped, or the back button pressed. */
  onDismiss: () => void;
  /** Places the children in the window. */
  style?: StyleProp<ViewStyle>;
  /** Lies over the whole window, above the children. */
  cover?: ReactNode;
  children: ReactNode;
}

/** The dimmed window of every sheet and dialog of the settings. */
export function SettingsOverlay({ visible, name, onDismiss, style, cover, children }: SettingsOverlayProps) {
  const dismiss = useLatest(onDismiss);

  // A phone gives the back button to the window alone; in the browser the screen below would get it too.
  useEffect(() => {
    if (!visible) return;
    return onBackPress(() => {
      dismiss.current();
      return true;
    });
  }, [visible, dismiss]);

  return (
    <Modal
      visible={visible}
      aria-label={name}
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      supportedOrientations={MODAL_SUPPORTED_ORIENTATIONS}
      onRequestClose={() => onDismiss()}
    >
      <Pressable
        testID="modal-backdrop"
        aria-hidden
        focusable={false}
        onPress={() => onDismiss()}
        className="absolute inset-0 bg-black/24 outline-none"
      />
      <View pointerEvents="box-none" className="flex-1" style={style}>
        {children}
      </View>
      {cover}
      <ToastLayer />
    </Modal>
  );
}
