/*
 * Shows the installed version and a row that looks for updates. A press asks the service for the
 * newest app first and looks over the air when that gives nothing newer; the answer opens one of
 * two sheets or shows a toast. The sheet state names at most one of them, so the two can't be open
 * together.
 */
import { useState } from 'react';

import { useTranslation } from '@/i18n/useTranslation';
import { getNativeAppVersion } from '@/service/clientHeaders';
import { useToast } from '@/service/toast/ToastProvider';

import { IconAbout, IconOta } from '../kit/icons';
import { SettingsContent, SettingsLayout } from '../kit/SettingsLayout';
import { SettingsList, SettingsListItem } from '../kit/SettingsList';
import { prepareManualOtaUpdate } from '../otaUpdates';
import { useHasLeft } from '../useHasLeft';
import { decideAppVersionUpdate, type LatestAppVersion } from './appVersion';
import { AppVersionUpdateModal } from './AppVersionUpdateModal';
import { OtaReloadModal } from './OtaReloadModal';
import { isLatestAppVersionKnown, useAppVersion } from './useAppVersion';

/** A newer app comes before an update over the air. */
async function findUpdate(reload: () => Promise<LatestAppVersion | null>) {
  // A failed request counts as no answer, which lets the search over the air go on.
  const latest = await reload().catch(() => null);
  if (decideAppVersionUpdate(getNativeAppVersion(), latest).hasUpdate) return 'newerApp';
  const { kind } = await prepareManualOtaUpdate();
  // Without a known latest version, upToDate covers just half the question, so it becomes an
  // error; an available update still counts.
  return kind === 'upToDate' && !isLatestAppVersionKnown() ? 'error' : kind;
}

export function SettingsAboutScreen() {
  const { t } = useTranslation('profile');
  const toast = useToast();
  const hasLeft = useHasLeft();
  const { latest, force, reload } = useAppVersion();
  const [checking, setChecking] = useState(false);
  const [sheet, setSheet] = useState<'update' | 'restart'>();

  const check = async () => {
    // The row keeps its onPress during a check, so a repeated press is stopped here.
    if (checking) return;
    setChecking(true);
    // Catching here makes sure the next line runs and the row leaves its checking state.
    const found = await findUpdate(reload).catch(() => 'error' as const);
    setChecking(false);
    // The answer may come late; once hasLeft() is true, neither sheet nor toast appears.
    if (hasLeft()) return;
    if (found === 'newerApp') setSheet('update');
    else if (found === 'available') setSheet('restart');
    else if (found === 'error') toast.show(t('velta_settings_app_update_check_failed'));
    else toast.show(t('velta_settings_app_update_up_to_date'));
  };

  const closeSheet = () => setSheet(undefined);

  return (
    <SettingsLayout title={t('velta_settings_about_title')}>
      <SettingsContent>
        <SettingsList>
          <SettingsListItem
            icon={<IconAbout />}
            label={t('velta_settings_app_update_current')}
            trailing={getNativeAppVersion()}
          />
          <SettingsListItem
            icon={<IconOta />}
            label={t(checking ? 'velta_settings_app_update_checking' : 'velta_settings_app_update_check')}
            showBorder={false}
            onPress={check}
          />
        </SettingsList>
      </SettingsContent>
      <AppVersionUpdateModal visible={sheet === 'update'} force={force} latest={latest} onDismiss={closeSheet} />
      <OtaReloadModal visible={sheet === 'restart'} onDismiss={closeSheet} />
    </SettingsLayout>
  );
}
