/*
 * Asks for confirmation before a chat is deleted. It deletes nothing and does not close itself:
 * both buttons just report to the caller, which has to set visible to false. Closing the window by
 * other means counts as cancel, as onClose and the cancel button share one handler.
 */
import { Pressable, Text, View } from 'react-native';

import { useTranslation } from '@/i18n/useTranslation';
import { Modal } from '@/shell/ui-kit/Modal';

import { drawerHistoryDeleteModalStyles as styles } from '../styles';

interface DrawerHistoryDeleteModalProps {
  visible: boolean;
  onCancel: () => void;
  onConfirm: () => void;
}

export function DrawerHistoryDeleteModal({ visible, onCancel, onConfirm }: DrawerHistoryDeleteModalProps) {
  // Keys without a prefix come from the chat texts; the cancel label lies in the other namespace
  // and needs its "common:" prefix.
  const { t } = useTranslation(['chat', 'common']);
  return (
    <Modal visible={visible} name={t('historyDeleteConfirmTitle')} onClose={onCancel}>
      <View style={styles.card}>
        <Text role="heading" style={styles.title}>
          {t('historyDeleteConfirmTitle')}
        </Text>
        <View style={styles.buttons}>
          <Pressable
            role="button"
            onPress={onCancel}
            style={({ pressed }) => [styles.button, pressed && styles.buttonPressed]}
          >
            <Text style={styles.label}>{t('common:cancel')}</Text>
          </Pressable>
          <View style={styles.split} />
          <Pressable
            role="button"
            onPress={onConfirm}
            style={({ pressed }) => [styles.button, pressed && styles.buttonPressed]}
          >
            <Text style={[styles.label, styles.deleteLabel]}>{t('historyDelete')}</Text>
          </Pressable>
        </View>
      </View>
    </Modal>
  );
}
