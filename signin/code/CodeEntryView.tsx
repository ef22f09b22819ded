/*
 * Draws the code form from what it is given and keeps no state of its own. Typed text goes up
 * through entry.type and comes back as entry.code. There is no submit button, because useCodeEntry
 * submits a complete code by itself. The row below the cells shows either the seconds left or a
 * button that calls entry.resend.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';

import { useTranslation } from '@/i18n/useTranslation';
import { CaptchaType } from '@/service/api/enums';
import { PartInUse } from '@/shell/ui-kit/KeyboardScroll';

import type { useAuthScreenNavigation } from '../pageKit';
import { AuthOtpCells, AuthVerifyCodeScreenShell, authVerifyCodeStyles as styles } from '../pageKit';
import { AUTH_RESEND_MUTED } from '../tokens';
import type { useCodeEntry } from './useCodeEntry';

/**
 * The floor for the bottom padding: an inset of 0 gives 28, an inset of 34 stays 34.
 */
const LEAST_BOTTOM_SPACE = 28;

interface CodeEntryViewProps {
  navigation: ReturnType<typeof useAuthScreenNavigation>;
  /**
   * The hook has to run above this view, since the shell mounts its content again on each return
   * to the app and would drop the digits.
   */
  entry: ReturnType<typeof useCodeEntry>;
  /** Where the code went, as the person knows it. */
  displayLabel: string;
  captchaModal: ReactNode;
}

export function CodeEntryView({ navigation, entry, displayLabel, captchaModal }: CodeEntryViewProps) {
  const { t } = useTranslation('velta-auth');
  const { layout, headerInset, insets } = navigation;
  // Here type is the handler for typed text, not the kind of account; that is accountType.
  const { accountType, code, loading, error, remainingSeconds, resending, type, resend } = entry;
  // Any kind other than phone gets the email wording, for the title and the helper alike.
  const isPhone = accountType === CaptchaType.phone;
  return (
    <AuthVerifyCodeScreenShell
      headerInset={headerInset}
      paddingTop={layout.otpViewTop}
      paddingBottom={Math.max(insets.bottom, LEAST_BOTTOM_SPACE)}
      captchaModal={captchaModal}
    >
      <View style={styles.headingBlock}>
        <Text role="heading" style={styles.title}>
          {t(isPhone ? 'velta-login-verify-phone-title' : 'velta-login-verify-email-title')}
        </Text>
        <Text style={styles.target}>{t('velta-login-verify-sent-6digit', { xxx: displayLabel })}</Text>
      </View>
      <PartInUse>
        <AuthOtpCells
          value={code}
          onChange={type}
          loading={loading}
          error={error}
          accessibilityLabel={t('enter-verification-code')}
        />
        <View style={styles.resendRow}>
          {remainingSeconds > 0 ? (
            <Text style={styles.resendCountdown}>{t('velta-login-resend-countdown', { N: remainingSeconds })}</Text>
          ) : (
            <Pressable
              role="button"
              aria-busy={resending}
              disabled={resending}
              hitSlop={8}
              onPress={resend}
              className="flex-row gap-2 active:opacity-60"
            >
              <Text style={resending ? styles.resendCountdown : styles.resendAction}>{t('velta-login-resend')}</Text>
              {resending && <ActivityIndicator size={14} color={AUTH_RESEND_MUTED} />}
            </Pressable>
          )}
        </View>
      </PartInUse>
      <Text style={styles.helper}>{t(isPhone ? 'velta-login-otp-helper-phone' : 'velta-login-otp-helper')}</Text>
    </AuthVerifyCodeScreenShell>
  );
}
