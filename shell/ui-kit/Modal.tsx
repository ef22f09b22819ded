import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { Dimensions, Modal as SystemModal, type ModalProps, StyleSheet, View } from 'react-native';

import { ToastLayer } from '@/service/toast/ToastLayer';

import { Backdrop } from './Backdrop';
import { useCloseOnBack } from './useCloseOnBack';

/** Every modal window of the app declares all four, or it would turn the phone back to portrait. */
export const MODAL_SUPPORTED_ORIENTATIONS: NonNullable<ModalProps['supportedOrientations']> = [
  'portrait',
  'portrait-upside-down',
  'landscape-left',
  'landscape-right',
];

/** A window that opens behind the system bars jumps once; its content waits until that is over. */
const SETTLE_DELAY_MS = 160;

interface DialogWindowProps {
  visible: boolean;
  /** What a screen reader calls the dialog. */
  name?: string;
  onClose: () => void;
  /** The window has gone. */
  onDismiss?: () => void;
  animation?: 'fade' | 'slide';
  children: ReactNode;
}

/** A clear window over the whole screen that takes the back button and shows the toasts. */
export function DialogWindow({ visible, name, onClose, onDismiss, animation = 'fade', children }: DialogWindowProps) {
  // A phone gives the back button to the window alone; in the browser the screen below would get it too.
  useCloseOnBack(visible, onClose);
  return (
    <SystemModal
      visible={visible}
      aria-label={name}
      transparent
      animationType={animation}
      statusBarTranslucent
      navigationBarTranslucent
      supportedOrientations={MODAL_SUPPORTED_ORIENTATIONS}
      // In the browser the same press arrives here too, while the window leaves.
      onRequestClose={() => visible && onClose()}
      onDismiss={onDismiss}
    >
      {children}
      <ToastLayer />
    </SystemModal>
  );
}

interface DialogProps extends Omit<DialogWindowProps, 'animation'> {
  /** Places the content this share of the screen's height below the top, not in the middle. */
  topRatio?: number;
}

function subscribeToDimensions(changed: () => void) {
  const subscription = Dimensions.addEventListener('change', changed);
  return () => subscription.remove();
}
const useScreenHeight = () => useSyncExternalStore(subscribeToDimensions, () => Dimensions.get('screen').height);

export function Modal({ visible, name, onClose, onDismiss, topRatio, children }: DialogProps) {
  const [settled, setSettled] = useState(false);
  const screenHeight = useScreenHeight();

  useEffect(() => {
    if (!visible) return;
    const timer = setTimeout(() => setSettled(true), SETTLE_DELAY_MS);
    return () => {
      clearTimeout(timer);
      setSettled(false);
    };
  }, [visible]);

  return (
    <DialogWindow visible={visible} name={name} onClose={onClose} onDismiss={onDismiss}>
      <View
        className="flex-1 items-center px-6"
        style={topRatio === undefined ? styles.centred : { paddingTop: screenHeight * topRatio }}
        onLayout={({ nativeEvent }) => {
          if (nativeEvent.layout.height >= screenHeight - 1) setSettled(true);
        }}
      >
        <Backdrop onPress={onClose} style={[StyleSheet.absoluteFill, styles.backdrop]} />
        <View className="w-full max-w-96" style={{ opacity: settled ? 1 : 0 }}>
          {children}
        </View>
      </View>
    </DialogWindow>
  );
}

const styles = StyleSheet.create({
  centred: { justifyContent: 'center' },
  backdrop: { backgroundColor: 'rgba(0,0,0,0.45)' },
});
