import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { OauthProvider } from '@/service/api/enums';
import { absoluteFillObject } from '@/service/utils/absoluteFillObject';

import { AUTH_FONT, AUTH_TYPE, authTextStyle, softShadow } from '../tokens';

const LINE = 'rgba(0,0,0,0.09)';
const NO_LINE = 'rgba(0,0,0,0)';
const DividerLine = ({ colors }: { colors: readonly [string, string] }) => (
  <LinearGradient colors={colors} start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} style={{ flex: 1, height: 1 }} />
);

export const AuthDivider = ({ label }: { label: string }) => (
  <View className="flex-row items-center gap-3" style={{ marginTop: 22, marginBottom: 16, marginHorizontal: 4 }}>
    <DividerLine colors={[NO_LINE, LINE]} />
    <Text className="uppercase text-ink-mute" style={authTextStyle(AUTH_FONT.sansSemibold, AUTH_TYPE.divider)}>
      {label}
    </Text>
    <DividerLine colors={[LINE, NO_LINE]} />
  </View>
);

interface AuthAccountSocialButtonsProps {
  providers: OauthProvider[];
  /** The one whose sign-in is running. */
  loadingProvider: OauthProvider | null;
  isDark: boolean;
  googleLabel: string;
  appleLabel: string;
  onPress: (provider: OauthProvider) => void;
}

export function AuthAccountSocialButtons({
  providers,
  loadingProvider,
  isDark,
  googleLabel,
  appleLabel,
  onPress,
}: AuthAccountSocialButtonsProps) {
  const waiting = Boolean(loadingProvider);
  return (
    <View className="flex-row" style={{ gap: 10 }}>
      {providers.map((provider) => {
        const isGoogle = provider === OauthProvider.GOOGLE;
        const label = isGoogle ? googleLabel : appleLabel;
        return (
          <Pressable
            key={provider}
            role="button"
            aria-label={label}
            aria-busy={loadingProvider === provider}
            disabled={waiting}
            onPress={() => onPress(provider)}
            className="active:opacity-70"
            style={[styles.socialButton, waiting && { opacity: 0.7 }]}
          >
            <View style={styles.socialRim} />
            {loadingProvider === provider ? (
              <ActivityIndicator color={isDark ? '#ffffff' : '#000000'} />
            ) : (
              <>
                {isGoogle ? (
                  <Image
                    accessibilityLabel=""
                    source={require('@/src/assets/auth-welcome/google-login.png')}
                    style={{ width: 16, height: 16 }}
                  />
                ) : (
                  <Image
                    accessibilityLabel=""
                    source={require('@/src/assets/auth-welcome/apple-login.png')}
                    style={{ width: 14, height: 17 }}
                  />
                )}
                <Text className="text-ink" style={authTextStyle(AUTH_FONT.sansSemibold, AUTH_TYPE.socialBtn)}>
                  {label}
                </Text>
              </>
            )}
          </Pressable>
        );
      })}
    </View>
  );
}

interface AuthAccountTermsFooterProps {
  prefix: string;
  termsLabel: string;
  andLabel: string;
  privacyLabel: string;
  suffix: string;
  onPressTerms: () => void;
  onPressPrivacy: () => void;
}

const TermsLink = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Text
    role="link"
    suppressHighlighting
    onPress={onPress}
    className="text-ink"
    style={{ fontFamily: AUTH_FONT.sansSemibold }}
  >
    {label}
  </Text>
);

export const AuthAccountTermsFooter = ({
  prefix,
  termsLabel,
  andLabel,
  privacyLabel,
  suffix,
  onPressTerms,
  onPressPrivacy,
}: AuthAccountTermsFooterProps) => (
  <Text
    className="text-center text-ink-mute"
    style={[authTextStyle(AUTH_FONT.sans, AUTH_TYPE.terms), { marginTop: 20, marginHorizontal: 10 }]}
  >
    {prefix}
    <TermsLink label={termsLabel} onPress={onPressTerms} />
    {andLabel}
    <TermsLink label={privacyLabel} onPress={onPressPrivacy} />
    {suffix}
  </Text>
);

const styles = StyleSheet.create({
  socialButton: {
    flex: 1,
    height: 50,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 9,
    borderRadius: 17,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(0,0,0,0.075)',
    backgroundColor: 'rgba(255,255,255,0.62)',
    ...softShadow({ offsetY: 8, radius: 18, opacity: 0.045 }),
  },
  socialRim: {
    ...absoluteFillObject,
    borderRadius: 17,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: 'rgba(255,255,255,0.9)',
    pointerEvents: 'none',
  },
});
