import clsx from 'clsx';
import { ActivityIndicator, Pressable, Text, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useLocaleStore } from '@/i18n/localeStore';
import { useTranslation } from '@/i18n/useTranslation';
import { CaptchaType } from '@/service/api/enums';
import { DialogBody } from '@/shell/ui-kit/DialogBody';
import { useAliyunCaptchaWebView } from '@/shell/webview/useAliyunCaptchaWebView';
import { TEXT_INPUT_CARET_PROPS } from '@/signin/tokens';

import { accountIdText } from '../accountIdText';
import { SettingsDialogButton } from '../kit/SettingsDialogButton';
import { SettingsOverlay } from '../kit/SettingsOverlay';
import { settingsModalShadow } from '../kit/tokens';
import { type CodeTarget, useDeletionForm } from './useDeletionForm';

interface SettingsDeleteAccountModalProps {
  visible: boolean;
  phone?: string | null;
  email?: string | null;
  onClose: () => void;
  /** The service has deleted the account. Hiding the dialog and signing out are the caller's. */
  onSuccess: () => void;
}

const MARGIN = 20;

function codeTarget(email?: string | null, phone?: string | null): CodeTarget | undefined {
  if (email?.trim()) return { type: CaptchaType.email, identity: email.trim() };
  if (phone?.trim()) return { type: CaptchaType.phone, identity: phone.trim() };
  return undefined;
}

interface SendButtonProps {
  label: string;
  sending: boolean;
  disabled: boolean;
  onPress: () => void;
}

const SendButton = ({ label, sending, disabled, onPress }: SendButtonProps) => (
  <Pressable
    role="button"
    aria-label={label}
    aria-busy={sending}
    disabled={disabled}
    onPress={onPress}
    className="min-w-[84px] items-center justify-center rounded-xl bg-sunken px-2 active:opacity-70"
  >
    {sending ? (
      <ActivityIndicator size="small" color="#636366" />
    ) : (
      <Text className={clsx('font-geist-bold text-[13px]', disabled ? 'text-ink-mute' : 'text-ink')}>{label}</Text>
    )}
  </Pressable>
);

export function SettingsDeleteAccountModal({
  visible,
  phone,
  email,
  onClose,
  onSuccess,
}: SettingsDeleteAccountModalProps) {
  const { t } = useTranslation('profile');
  const { bottom } = useSafeAreaInsets();
  const locale = useLocaleStore((state) => state.locale);
  const { requestAliyunCaptchaToken, captchaModal, cancelCaptcha } = useAliyunCaptchaWebView(locale, 'overlay');
  const target = codeTarget(email, phone);
  const form = useDeletionForm({ visible, target, requestCaptchaToken: requestAliyunCaptchaToken, onSuccess });
  const title = t('velta_settings_account_delete_title');
  const placeholder = t('velta_settings_account_delete_placeholder');
  const sendLabel = t(
    form.codeSent ? 'velta_settings_account_delete_resend' : 'velta_settings_account_delete_send_code',
  );

  return (
    <SettingsOverlay
      visible={visible}
      name={title}
      onDismiss={() => {
        cancelCaptcha();
        onClose();
      }}
      cover={captchaModal}
      style={{
        alignItems: 'center',
        justifyContent: 'center',
        padding: MARGIN,
        paddingBottom: Math.max(MARGIN, bottom),
      }}
    >
      <View className="w-full max-w-[318px] shrink rounded-[24px] bg-surface p-5" style={settingsModalShadow}>
        <DialogBody>
          <Text role="heading" className="font-geist-bold text-[17px] text-down">
            {title}
          </Text>
          <View className="mt-2.5 flex-row gap-1.5">
            <Text aria-hidden className="font-geist text-[13px] leading-[19px] text-ink-soft">
              •
            </Text>
            <Text className="flex-1 font-geist text-[13px] leading-[19px] text-ink-soft">
              {t('velta_settings_account_delete_warning')}
            </Text>
          </View>
          <Text className="mt-4 font-geist-medium text-[12px] text-ink-mute">
            {t(
              target?.type === CaptchaType.email
                ? 'velta_settings_account_delete_verify_email'
                : 'velta_settings_account_delete_verify_phone',
            )}
          </Text>
          <View className="mt-1.5 h-11 justify-center rounded-xl bg-sunken px-3">
            <Text numberOfLines={1} className="font-geist-semibold text-[14px] text-ink">
              {accountIdText({ email, phone }, '')}
            </Text>
          </View>
        </DialogBody>
        <View className="mt-2 h-11 flex-row gap-2">
          {/* No length limit of the field's own: it would cut a pasted "123 456" before the blank is dropped. */}
          <TextInput
            {...TEXT_INPUT_CARET_PROPS}
            aria-label={placeholder}
            placeholder={placeholder}
            placeholderTextColor="#999"
            keyboardType="number-pad"
            value={form.code}
            onChangeText={form.typeCode}
            className={clsx(
              'min-w-0 flex-1 rounded-xl border border-line-strong px-2.5 py-0 font-mono text-ink outline-none',
              form.code ? 'text-[16px]' : 'text-[11.5px]',
            )}
          />
          <SendButton
            label={form.countdown > 0 ? `${form.countdown}s` : sendLabel}
            sending={form.sending}
            disabled={form.sending || form.countdown > 0}
            onPress={form.sendCode}
          />
        </View>
        <Text
          accessibilityLiveRegion="polite"
          className="my-2 min-h-4 shrink-0 font-geist text-[12px] leading-4 text-down"
        >
          {form.error}
        </Text>
        <View className="flex-row flex-wrap gap-2.5">
          <SettingsDialogButton
            label={t('velta_settings_cancel')}
            tone="quiet"
            disabled={form.deleting}
            onPress={onClose}
          />
          <SettingsDialogButton
            label={t('velta_settings_account_delete_confirm')}
            tone="danger"
            busy={form.deleting}
            onPress={form.deleteAccount}
          />
        </View>
      </View>
    </SettingsOverlay>
  );
}
