import { useNavigation, useRouter } from 'expo-router';
import { useHeaderHeight } from 'expo-router/react-navigation';
import { useLayoutEffect } from 'react';
import { type Control, useWatch } from 'react-hook-form';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useTranslation } from '@/i18n/useTranslation';
import { ScreenHeaderActions, ScreenHeaderIconButton, screenHeaderNavContainerStyle } from '@/shell/header';
import { isIos26OrLater } from '@/shell/ui-kit/glass/liquidGlass';
import { BackIcon } from '@/shell/ui-kit/icons';
import { useIsDarkMode, useTheme } from '@/shell/ui-kit/theme';

import type { AccountForm } from './account/accountFields';
import { AuthContinueButton } from './AuthContinueButton';
import { useAuthLoginLayout } from './layout';

export {
  ACCOUNT_FIELD_BLOCK_HEIGHT,
  AccountEmailField,
  AccountFieldError,
  AccountPhoneField,
  AuthAccountFields,
  AuthAccountSocialButtons,
  AuthAccountTermsFooter,
  AuthAccountTypeTabs,
  AuthDivider,
  AuthHintInput,
} from './account/accountFields';
export { AuthContinueButton } from './AuthContinueButton';
export { AuthFormScroll, AuthLoginBackground, AuthLoginPage, AuthLoginPageFrame } from './AuthLoginPage';
export { AuthOtpCells } from './code/AuthOtpCells';
export { AuthVerifyCodeScreenShell, authVerifyCodeStyles } from './code/AuthVerifyCodeScreenShell';

export function AuthScreenHeaderBack({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation('velta-auth');
  const color = useTheme().isDark ? '#ffffff' : '#000000';
  return (
    <ScreenHeaderActions>
      <ScreenHeaderIconButton
        accessibilityLabel={t('back')}
        onPress={onPress}
        icon={<BackIcon size={22} color={color} />}
      />
    </ScreenHeaderActions>
  );
}

export function buildAuthScreenHeaderOptions(isDark: boolean, onBack: () => void) {
  const shared = {
    headerShown: true,
    title: '',
    headerTitle: '',
    headerShadowVisible: false,
    headerTintColor: isDark ? '#ffffff' : '#000000',
    headerTransparent: true,
    headerStyle: { backgroundColor: 'transparent' },
    contentStyle: { backgroundColor: 'transparent' },
    statusBarTranslucent: true,
  };
  // Such a system draws a back button that fits the app's own.
  if (isIos26OrLater()) {
    return {
      ...shared,
      headerBackTitle: '',
      headerBackButtonDisplayMode: 'minimal',
      headerBackButtonMenuEnabled: false,
    } as const;
  }
  return {
    ...shared,
    ...screenHeaderNavContainerStyle,
    headerBackVisible: false,
    headerLeft: () => <AuthScreenHeaderBack onPress={onBack} />,
  };
}

/** Gives a form screen its header, and tells where its content belongs. */
export function useAuthScreenNavigation() {
  const navigation = useNavigation();
  const router = useRouter();
  const isDark = useIsDarkMode();
  const insets = useSafeAreaInsets();
  const layout = useAuthLoginLayout(insets, useHeaderHeight());

  useLayoutEffect(() => {
    navigation.setOptions(buildAuthScreenHeaderOptions(isDark, () => router.back()));
  }, [isDark, navigation, router]);

  return { layout, headerInset: layout.headerInset, insets };
}

interface AccountFormContinueButtonProps {
  control: Control<AccountForm>;
  sending: boolean;
  onPress: () => void;
  label: string;
}

export function AccountFormContinueButton({ control, sending, onPress, label }: AccountFormContinueButtonProps) {
  const account = useWatch({ control, name: 'account' });
  return <AuthContinueButton text={label} loading={sending} disabled={!account.trim() || sending} onPress={onPress} />;
}
