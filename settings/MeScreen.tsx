import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { performUserLogout } from '@/session/signOut';
import { ScreenHeaderIconButton } from '@/shell/header/ScreenHeaderButtons';
import { PlainScreen } from '@/shell/PlainScreen';
import { BackIcon } from '@/shell/webview/icons';

import { useSettingsBack } from './useSettingsBack';

/** The settings home: so far a way back and a way out. */
export function MeScreen() {
  const { t } = useTranslation('profile');
  const { top } = useSafeAreaInsets();
  const goBack = useSettingsBack();
  return (
    <View className="flex-1">
      <PlainScreen title={t('setting_title')}>
        <Pressable
          role="button"
          onPress={() => void performUserLogout()}
          className="h-12 w-full max-w-72 items-center justify-center rounded-2xl bg-action active:opacity-80"
        >
          <Text className="font-geist-semibold text-[15px] text-white">{t('logout')}</Text>
        </Pressable>
      </PlainScreen>
      <View className="absolute left-5" style={{ top: top + 10 }}>
        <ScreenHeaderIconButton icon={<BackIcon size={22} />} accessibilityLabel="Back" onPress={goBack} />
      </View>
    </View>
  );
}
