import { router, useFocusEffect } from 'expo-router';
import { useState } from 'react';

import { useTrackCta } from '@/analytics/currentPage';
import { trackLanguageSwitch, trackLogoutClick, trackSettingsView } from '@/analytics/trackers';
import { MyAccountsEntry } from '@/brokers/ui/settings/MyAccountsEntry';
import type { AppLocale } from '@/i18n/appLocale';
import { useLocaleStore } from '@/i18n/localeStore';
import { useTranslation } from '@/i18n/useTranslation';
import { showGlobalToast } from '@/service/toast/globalToast';
import { useAuthStore } from '@/session/authStore';
import { useUserProfileStore } from '@/session/profileStore';
import { clearRemoteImageCache } from '@/shell/ui-kit/remoteImages';
import { openPrivacyPolicy } from '@/shell/webview/openBrowser';

import { accountIdText } from './accountIdText';
import { SettingsProfileCard } from './kit/cards';
import { IconAbout, IconImageCache, IconLanguage, IconLogout, IconOta, IconPrivacy } from './kit/icons';
import { useLocaleLabel, useLocaleOptions } from './kit/localeLabels';
import { SettingsContent, SettingsLayout } from './kit/SettingsLayout';
import { SettingsList, SettingsListItem } from './kit/SettingsList';
import { SettingsOptionSheet } from './kit/SettingsOptionSheet';
import { isOtaDebugEnabled } from './otaUpdates';
import { useAppVersion } from './updates/useAppVersion';
import { useLogoutConfirm } from './useLogoutConfirm';
import { useSettingsBack } from './useSettingsBack';

const reportView = () => void trackSettingsView();

function chooseLanguage(chosen: AppLocale) {
  const { locale, setLocale } = useLocaleStore.getState();
  if (chosen !== locale) trackLanguageSwitch({ from_lang: locale, to_lang: chosen });
  setLocale(chosen).catch((error: unknown) => console.warn('[settings] the language was not stored', error));
}

function ImageCacheRow() {
  const { t } = useTranslation('profile');
  const [clearing, setClearing] = useState(false);

  const clear = async () => {
    if (clearing) return;
    setClearing(true);
    const cleared = await clearRemoteImageCache();
    setClearing(false);
    showGlobalToast(t(cleared ? 'velta_settings_image_cache_cleared' : 'velta_settings_image_cache_failed'));
  };

  return (
    <SettingsListItem
      icon={<IconImageCache />}
      label={t('velta_settings_clear_image_cache')}
      trailing={clearing ? t('velta_settings_image_cache_clearing') : undefined}
      onPress={clear}
    />
  );
}

/** The settings home. */
export function MeScreen() {
  const { t } = useTranslation('profile');
  const userId = useAuthStore((state) => state.userId);
  const profile = useUserProfileStore((state) => state.profile);
  const identities = useUserProfileStore((state) => state.accountIdentities);
  const locale = useLocaleStore((state) => state.locale);
  const localeLabel = useLocaleLabel(locale);
  const localeOptions = useLocaleOptions();
  const { hasAboutBadge } = useAppVersion();
  const { openLogoutConfirm, LogoutConfirmSheet } = useLogoutConfirm();
  const [choosingLanguage, setChoosingLanguage] = useState(false);
  const trackCta = useTrackCta();
  const goBack = useSettingsBack();
  const forDevelopers = isOtaDebugEnabled();
  useFocusEffect(reportView);

  const reported =
    (btn_name: string, action: () => void, placement = 'settings_list') =>
    () => {
      trackCta({ btn_name, placement });
      action();
    };

  return (
    <>
      <SettingsLayout title={t('setting_title')} onBack={goBack}>
        <SettingsContent>
          <SettingsProfileCard
            profile={profile}
            userId={userId}
            nickname={profile?.nickname}
            email={accountIdText(identities)}
            avatarUri={profile?.avatar}
            onPress={reported('btn_account_entry', () => router.push('/(settings)/account'), 'settings_profile_card')}
          />
          <SettingsList>
            <MyAccountsEntry />
            <SettingsListItem
              icon={<IconLanguage />}
              label={t('velta_settings_language')}
              trailing={localeLabel}
              onPress={reported('btn_language', () => setChoosingLanguage(true))}
            />
            <SettingsListItem
              icon={<IconPrivacy />}
              label={t('privacy_policy')}
              onPress={reported('btn_privacy', () => openPrivacyPolicy(locale))}
            />
            <SettingsListItem
              icon={<IconAbout />}
              label={t('velta_settings_about')}
              badge={hasAboutBadge}
              onPress={reported('btn_about', () => router.push('/(settings)/about'))}
            />
            {forDevelopers && <ImageCacheRow />}
            <SettingsListItem
              icon={<IconLogout color="#666" />}
              label={t('logout')}
              danger
              showBorder={forDevelopers}
              onPress={reported('btn_logout', () => {
                trackLogoutClick();
                openLogoutConfirm();
              })}
            />
            {forDevelopers && (
              <SettingsListItem
                icon={<IconOta />}
                label={t('velta_settings_ota')}
                showBorder={false}
                onPress={() => router.push('/(settings)/ota')}
              />
            )}
          </SettingsList>
        </SettingsContent>
      </SettingsLayout>
      <SettingsOptionSheet
        visible={choosingLanguage}
        title={t('velta_settings_language')}
        options={localeOptions}
        value={locale}
        scrollable
        onClose={() => setChoosingLanguage(false)}
        onSelect={(chosen) => {
          chooseLanguage(chosen);
          setChoosingLanguage(false);
        }}
      />
      {LogoutConfirmSheet}
    </>
  );
}
