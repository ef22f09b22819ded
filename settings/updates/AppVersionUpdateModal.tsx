/*
 * Shows the sheet that offers a newer installable app, with the service's description in the
 * current locale or a default text naming the new version. The caller owns visible and closes the
 * sheet through onDismiss.
 */
import { useLocaleStore } from '@/i18n/localeStore';
import { useTranslation } from '@/i18n/useTranslation';

import { SettingsConfirmActionSheet } from '../kit/SettingsConfirmActionSheet';
import { type LatestAppVersion, resolveAppVersionDescription } from './appVersion';
import { openAppUpdateUrl } from './updateLink';

interface AppVersionUpdateModalProps {
  visible: boolean;
  force: boolean;
  latest?: LatestAppVersion | null;
  onDismiss: () => void;
}

export function AppVersionUpdateModal({ visible, force, latest, onDismiss }: AppVersionUpdateModalProps) {
  const { t } = useTranslation('profile');
  const locale = useLocaleStore((state) => state.locale);
  // The resolver gives an empty string when it finds no text, so || is needed here; ?? would show
  // an empty body.
  const body =
    resolveAppVersionDescription(latest?.description, locale) ||
    t('velta_settings_app_update_default_body', { version: latest?.newVersion ?? '' });
  return (
    <SettingsConfirmActionSheet
      visible={visible}
      title={t('velta_settings_app_update_title')}
      body={body}
      confirmLabel={t('velta_settings_app_update_action')}
      cancelLabel={t('velta_settings_cancel')}
      hideCancel={force}
      titleCentered
      compact
      onConfirm={async () => {
        // The sheet stays open when the call gives false.
        if (await openAppUpdateUrl(force)) onDismiss();
      }}
      onCancel={onDismiss}
    />
  );
}
