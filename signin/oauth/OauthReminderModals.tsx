import { ActivityIndicator, Pressable, Text, View } from 'react-native';

import { useTranslation } from '@/i18n/useTranslation';
import { OauthProvider } from '@/service/api/enums';
import { DialogWindow } from '@/shell/ui-kit/Modal';

import { AUTH_FONT } from '../tokens';

interface OauthReminderProps {
  visible: boolean;
  provider: `${OauthProvider}`;
  email: string;
  /** The confirmation is running. */
  loading: boolean;
  onConfirm: () => void;
  onDismiss: () => void;
}

interface ReminderTexts {
  titleKey: string;
  messageKey: string;
}

function OauthReminder({
  visible,
  provider,
  email,
  loading,
  onConfirm,
  onDismiss,
  titleKey,
  messageKey,
}: OauthReminderProps & ReminderTexts) {
  const { t } = useTranslation('velta-auth');
  const providerName = t(
    provider === OauthProvider.APPLE ? 'velta-oauth-provider-apple' : 'velta-oauth-provider-google',
  );
  const buttonClass = 'flex-1 items-center justify-center rounded-xl active:opacity-80';
  const labelStyle = { fontFamily: AUTH_FONT.sansSemibold, fontSize: 15 };
  return (
    <DialogWindow visible={visible} name={t(titleKey)} onClose={onDismiss}>
      <View className="flex-1 items-center justify-center px-8" style={{ backgroundColor: 'rgba(0,0,0,0.45)' }}>
        <View className="w-full max-w-96 bg-surface px-5 pt-6 pb-5" style={{ borderRadius: 20 }}>
          <Text
            role="heading"
            className="text-center text-ink"
            style={{ fontFamily: AUTH_FONT.sansSemibold, fontSize: 17 }}
          >
            {t(titleKey)}
          </Text>
          <Text
            className="mt-3 mb-6 text-center text-ink-soft"
            style={{ fontFamily: AUTH_FONT.sans, fontSize: 14, lineHeight: 22 }}
          >
            {t(messageKey, { provider: providerName, email })}
          </Text>
          <View className="flex-row gap-3" style={{ height: 46 }}>
            <Pressable
              role="button"
              aria-label={t('velta-oauth-cancel')}
              disabled={loading}
              onPress={onDismiss}
              className={`${buttonClass} bg-sunken`}
            >
              <Text className="text-ink" style={labelStyle}>
                {t('velta-oauth-cancel')}
              </Text>
            </Pressable>
            <Pressable
              role="button"
              aria-label={t('velta-oauth-confirm')}
              aria-busy={loading}
              disabled={loading}
              onPress={onConfirm}
              className={`${buttonClass} bg-brand`}
            >
              {loading ? (
                <ActivityIndicator size="small" color="#ffffff" />
              ) : (
                <Text className="text-white" style={labelStyle}>
                  {t('velta-oauth-confirm')}
                </Text>
              )}
            </Pressable>
          </View>
        </View>
      </View>
    </DialogWindow>
  );
}

/** Before a code goes to the address of an existing account, to which the outside account will be linked. */
export const OauthSecurityReminderModal = (props: OauthReminderProps) => (
  <OauthReminder {...props} titleKey="velta-oauth-security-title" messageKey="velta-oauth-security-content" />
);

/** Before an account is created from an outside one. */
export const OauthRegistrationReminderModal = (props: OauthReminderProps) => (
  <OauthReminder {...props} titleKey="velta-oauth-register-title" messageKey="velta-oauth-register-content" />
);
