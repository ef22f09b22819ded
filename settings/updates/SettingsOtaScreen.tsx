/*
 * Frames the update debug panel in the settings layout, and sends production apps to the settings'
 * me page instead.
 */
import { Redirect } from 'expo-router';

import { useTranslation } from '@/i18n/useTranslation';

import { SettingsContent, SettingsLayout } from '../kit/SettingsLayout';
import { isOtaDebugEnabled } from '../otaUpdates';
import { SettingsOtaDebugPanel } from './SettingsOtaDebugPanel';

export function SettingsOtaScreen() {
  const { t } = useTranslation('profile');
  // Returning here keeps the panel from mounting, so it reads no snapshot.
  if (!isOtaDebugEnabled()) return <Redirect href="/(settings)/me" />;
  return (
    <SettingsLayout title={t('velta_settings_ota_title')}>
      <SettingsContent>
        <SettingsOtaDebugPanel />
      </SettingsContent>
    </SettingsLayout>
  );
}
