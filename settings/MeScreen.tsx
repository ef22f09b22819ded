import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { performUserLogout } from '@/session/signOut';
import { ScreenHeaderIconButton } from '@/shell/header/ScreenHeaderButtons';
import { ActionButton } from '@/shell/ui-kit/ActionButton';
import { BackIcon } from '@/shell/ui-kit/icons';
import { PlainScreen } from '@/shell/ui-kit/PlainScreen';

import { useSettingsBack } from './useSettingsBack';

/** The settings home: so far a way back and a way out. */
export function MeScreen() {
  const { t } = useTranslation('profile');
  const { top } = useSafeAreaInsets();
  const goBack = useSettingsBack();
  return (
    <View className="flex-1">
      <PlainScreen title={t('setting_title')}>
        <ActionButton label={t('logout')} onPress={() => void performUserLogout()} />
      </PlainScreen>
      <View className="absolute left-5" style={{ top: top + 10 }}>
        <ScreenHeaderIconButton icon={<BackIcon size={22} />} accessibilityLabel="Back" onPress={goBack} />
      </View>
    </View>
  );
}
