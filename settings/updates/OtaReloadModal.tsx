/*
 * Asks whether to restart into downloaded code, and starts the restart on confirmation. The
 * confirming flag goes to the sheet while the restart is under way; a rejection clears it and
 * shows a toast, and the sheet stays open for another try.
 */
import { useState } from 'react';

import { useTranslation } from '@/i18n/useTranslation';
import { showGlobalToast } from '@/service/toast/globalToast';

import { SettingsConfirmActionSheet } from '../kit/SettingsConfirmActionSheet';
import { reloadFromOta } from '../otaUpdates';

export function OtaReloadModal({ visible, onDismiss }: { visible: boolean; onDismiss: () => void }) {
  const { t } = useTranslation('profile');
  const [confirming, setConfirming] = useState(false);

  // A restart that succeeds ends this screen, so only a failure takes the spinner away.
  const restart = () => {
    // Set before the call, so the sheet knows of the wait from the press on.
    setConfirming(true);
    reloadFromOta().catch(() => {
      setConfirming(false);
      showGlobalToast(t('velta_settings_ota_reload_failed'));
    });
  };

  return (
    <SettingsConfirmActionSheet
      visible={visible}
      title={t('velta_settings_ota_reload_title')}
      body={t('velta_settings_ota_reload_body')}
      confirmLabel={t('velta_settings_ota_reload_action')}
      cancelLabel={t('velta_settings_cancel')}
      confirming={confirming}
      titleCentered
      compact
      onConfirm={restart}
      onCancel={onDismiss}
    />
  );
}
