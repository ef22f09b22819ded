import type { ReactNode } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { settingsModalShadow } from '@/settings/kit/tokens';
import { DialogBody } from '@/shell/ui-kit/DialogBody';
import { Modal } from '@/shell/ui-kit/Modal';

import { quintaraBindTokens as tokens } from './bindTokens';

interface DialogButtonProps {
  label: string;
  primary?: boolean;
  busy: boolean;
  onPress: () => void;
}

const DialogButton = ({ label, primary = false, busy, onPress }: DialogButtonProps) => (
  <Pressable
    role="button"
    aria-label={label}
    aria-busy={primary && busy}
    disabled={busy}
    onPress={() => onPress()}
    style={({ pressed }) => [styles.button, primary ? styles.primary : styles.secondary, pressed && styles.pressed]}
  >
    {primary && busy ? (
      <ActivityIndicator size="small" color="#FFFFFF" />
    ) : (
      <Text className="font-geist-bold" style={[styles.label, { color: primary ? '#FFFFFF' : tokens.inkSoft }]}>
        {label}
      </Text>
    )}
  </Pressable>
);

export interface QuintaraDialogProps {
  visible: boolean;
  header?: ReactNode;
  radius?: number;
  title: string;
  body: string;
  confirmLabel: string;
  cancelLabel: string;
  /** The buttons take no press; the backdrop and the back button still do. */
  busy?: boolean;
  onConfirm: () => void;
  /** The second button, where it means something else than `onClose`. */
  onCancel?: () => void;
  onClose: () => void;
}

/** A question with two buttons, one below the other. */
export const QuintaraDialog = ({
  visible,
  header,
  radius = tokens.modalRadius,
  title,
  body,
  confirmLabel,
  cancelLabel,
  busy = false,
  onConfirm,
  onCancel,
  onClose,
}: QuintaraDialogProps) => (
  <Modal visible={visible} name={title} onClose={onClose}>
    <View className="shrink" style={[styles.box, settingsModalShadow, { borderRadius: radius }]}>
      <DialogBody>
        {header}
        <Text role="heading" className="font-geist-bold text-ink" style={styles.title}>
          {title}
        </Text>
        <Text className="font-geist" style={styles.body}>
          {body}
        </Text>
      </DialogBody>
      <View className="gap-2">
        <DialogButton primary label={confirmLabel} busy={busy} onPress={onConfirm} />
        <DialogButton label={cancelLabel} busy={busy} onPress={onCancel ?? onClose} />
      </View>
    </View>
  </Modal>
);

const styles = StyleSheet.create({
  box: {
    width: '100%',
    maxWidth: tokens.modalMaxWidth,
    alignSelf: 'center',
    paddingTop: tokens.modalPadTop,
    paddingHorizontal: tokens.modalPadH,
    paddingBottom: tokens.modalPadBottom,
    backgroundColor: '#FFFFFF',
  },
  title: { marginBottom: 10, fontSize: tokens.modalTitleSize, letterSpacing: -0.32, textAlign: 'center' },
  body: {
    marginBottom: 18,
    paddingHorizontal: 2,
    fontSize: tokens.modalBodySize,
    lineHeight: tokens.modalBodyLineHeight,
    color: tokens.inkSoft,
    textAlign: 'center',
  },
  button: {
    alignItems: 'center',
    paddingVertical: tokens.modalBtnPad,
    paddingHorizontal: 14,
    borderRadius: tokens.modalBtnRadius,
  },
  primary: { backgroundColor: tokens.ink },
  secondary: { backgroundColor: tokens.modalSecondaryBg, borderWidth: 1, borderColor: 'rgba(0,0,0,0.07)' },
  pressed: { transform: [{ scale: 0.98 }] },
  // As high as the spinner that takes its place.
  label: { fontSize: tokens.modalBtnFontSize, lineHeight: 20, textAlign: 'center' },
});
