import { useTranslation } from '@/i18n/useTranslation';

import { SettingsCopyCard } from './kit/cards';
import { SettingsContent, SettingsLayout } from './kit/SettingsLayout';

export function SettingsHelpScreen() {
  const { t } = useTranslation('profile');
  return (
    <SettingsLayout title={t('velta_settings_help_title')}>
      <SettingsContent>
        <SettingsCopyCard>{t('velta_settings_help_copy')}</SettingsCopyCard>
      </SettingsContent>
    </SettingsLayout>
  );
}
