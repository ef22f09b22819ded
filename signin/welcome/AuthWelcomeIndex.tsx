import { useIsFocused, useRouter } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useTrackCta } from '@/analytics/currentPage';
import { useTranslation } from '@/i18n/useTranslation';
import { FORM_MAX_WIDTH, useContentFrame } from '@/shell/ui-kit/contentFrame';

import { AUTH_FONT } from '../tokens';
import { useScreenPresence } from '../useScreenPresence';
import { AuthWelcomeStartButton } from './AuthWelcomeStartButton';
import { AuthWelcomeVideoStage } from './AuthWelcomeVideoStage';
import { AUTH_WELCOME } from './welcomeLook';

/** The first screen of everybody who is not signed in. */
export function AuthWelcomeIndex() {
  const { t } = useTranslation('velta-auth');
  const router = useRouter();
  const trackCta = useTrackCta();
  const insets = useSafeAreaInsets();
  const { gutter } = useContentFrame(FORM_MAX_WIDTH);
  const paused = !useIsFocused();
  const screen = useScreenPresence();

  const start = () =>
    screen.openOnce(() => {
      trackCta({ btn_name: 'btn_get_started', placement: 'onboarding_hero', target: 'app_login' });
      router.push('/(auth)/account');
    });

  return (
    <View style={styles.screen}>
      <AuthWelcomeVideoStage paused={paused} />
      <View
        style={[
          StyleSheet.absoluteFill,
          styles.foreground,
          {
            paddingTop: Math.max(AUTH_WELCOME.topPad, insets.top + 12),
            paddingLeft: Math.max(AUTH_WELCOME.horizontalPad, insets.left) + gutter,
            paddingRight: Math.max(AUTH_WELCOME.horizontalPad, insets.right) + gutter,
            paddingBottom: insets.bottom,
          },
        ]}
      >
        <View style={styles.titleColumn}>
          {/* The brand's line stays English in every language. */}
          <Text role="heading" allowFontScaling={false} style={[styles.title, styles.line1]}>
            {t('title-line1', { lng: 'en' })}
          </Text>
          <Text allowFontScaling={false} style={[styles.title, styles.line2]}>
            {t('title-line2', { lng: 'en' })}
          </Text>
        </View>
        <View style={{ paddingBottom: AUTH_WELCOME.buttonBottomPad }}>
          <AuthWelcomeStartButton label={t('cta')} onPress={start} />
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: AUTH_WELCOME.bg, overflow: 'visible' },
  foreground: { zIndex: AUTH_WELCOME.foregroundZIndex, pointerEvents: 'box-none' },
  titleColumn: {
    flex: 1,
    justifyContent: 'flex-end',
    alignSelf: 'flex-start',
    maxWidth: AUTH_WELCOME.titleMaxWidth,
    paddingBottom: AUTH_WELCOME.contentBottomPad,
    pointerEvents: 'none',
  },
  title: {
    fontFamily: AUTH_FONT.displaySerif,
    color: '#fff',
    textShadowColor: 'rgba(0,0,0,0.38)',
    textShadowOffset: { width: 0, height: 14 },
    textShadowRadius: 34,
    includeFontPadding: false,
  },
  line1: { fontSize: AUTH_WELCOME.titleSize, lineHeight: AUTH_WELCOME.titleLine1LineHeight },
  line2: {
    fontSize: AUTH_WELCOME.titleLine2Size,
    lineHeight: AUTH_WELCOME.titleLine2LineHeight,
    marginTop: AUTH_WELCOME.titleLine2MarginTop,
    paddingBottom: 2,
  },
});
