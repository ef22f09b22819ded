/*
 * Draws one wide pressable card that opens a flow of the brokerage. The variant selects both the
 * translated wording and the action name sent to tracking, while the colour scheme selects one of
 * two constant colour tables that every painted part reads from. The gradient surface lies behind
 * the content and ignores touches, so a press anywhere lands on the outer Pressable. That press
 * reports the click and then hands over to the caller.
 */
import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { QUINTARA_FLOW_CARD_I18N, QUINTARA_FLOW_CARD_KEY, type QuintaraFlowCardVariant } from '@/chat/text/markers';
import { useTranslation } from '@/i18n/useTranslation';
import { QUINTARA_BRAND_LOGO_URI } from '@/quintara-link/brandLogo';
import { LineIcon } from '@/shell/ui-kit/icons';
import { useIsDarkMode } from '@/shell/ui-kit/theme';

import { FLOW_CARD_ACTION, useChatCardClick } from '../tracking';

/**
 * In each gradient the colours and stops are paired by index, so both lists must have the same
 * length: the middle colour of `base` sits at 0.52 of the way. `as const` keeps them as tuples of
 * known length instead of plain arrays.
 */
const LIGHT = {
  fill: '#ffffff',
  border: 'rgba(255,255,255,0.96)',
  base: { colors: ['rgba(255,255,255,0.98)', 'rgba(247,241,255,0.88)', 'rgba(255,249,226,0.72)'], stops: [0, 0.52, 1] },
  tint: { colors: ['rgba(255,255,255,0.92)', 'rgba(148,77,246,0.05)', 'rgba(255,218,64,0.1)'], stops: [0, 0.6, 1] },
  sheen: { colors: ['rgba(255,255,255,0)', 'rgba(148,77,246,0.12)', 'rgba(255,218,64,0.18)'], stops: [0, 0.48, 1] },
  sheenOpacity: 0.78,
  mark: 'rgba(255,255,255,0.92)',
  markBorder: 'rgba(0,0,0,0.055)',
  text: 'rgba(16,18,24,0.92)',
  action: ['#151821', '#252735'],
  actionText: '#ffffff',
} as const;

/**
 * `base` has two colours here against three in LIGHT, and therefore two stops. A colour added to
 * one list needs a stop in the other.
 */
const DARK = {
  fill: '#1b1a21',
  border: 'rgba(255,255,255,0.11)',
  base: { colors: ['rgba(255,255,255,0.075)', 'rgba(34,30,45,0.76)'], stops: [0, 1] },
  tint: { colors: ['rgba(255,255,255,0.08)', 'rgba(148,77,246,0.08)', 'rgba(255,218,64,0.06)'], stops: [0, 0.48, 1] },
  sheen: { colors: ['rgba(255,255,255,0)', 'rgba(148,77,246,0.14)', 'rgba(255,218,64,0.12)'], stops: [0, 0.48, 1] },
  sheenOpacity: 0.7,
  mark: 'rgba(255,255,255,0.1)',
  markBorder: 'rgba(255,255,255,0.1)',
  text: 'rgba(244,244,245,0.92)',
  action: ['rgba(244,244,245,0.96)', 'rgba(222,224,235,0.9)'],
  actionText: 'rgba(12,14,20,0.9)',
} as const;

/**
 * A key can be read through this union only if both tables have it, so a new colour has to be
 * added to LIGHT and DARK together.
 */
type Tone = typeof LIGHT | typeof DARK;

/**
 * Gradient points are fractions of the box, not points on the screen, so the diagonal follows the
 * card at whatever size it gets.
 */
const TOP_LEFT = { x: 0, y: 0 };
const BOTTOM_RIGHT = { x: 1, y: 1 };

/** The three layers behind the content. */
export function CardSurface({ tone }: { tone: Tone }) {
  // Later siblings paint over earlier ones, so the order is base, tint, sheen. The tint is inset
  // by 0.5 with a radius of 19.5, which follows the card's 0.5 border inside its radius of 20. The
  // sheen is a skewed strip that hangs over the top, right and bottom edges, and the card's
  // `overflow-hidden` cuts it off there.
  return (
    <View style={[StyleSheet.absoluteFill, styles.untouchable]}>
      <LinearGradient
        colors={tone.base.colors}
        locations={tone.base.stops}
        start={TOP_LEFT}
        end={BOTTOM_RIGHT}
        style={StyleSheet.absoluteFill}
      />
      <LinearGradient
        colors={tone.tint.colors}
        locations={tone.tint.stops}
        start={TOP_LEFT}
        end={{ x: 1, y: 0.58 }}
        style={styles.tint}
      />
      <LinearGradient
        colors={tone.sheen.colors}
        locations={tone.sheen.stops}
        start={TOP_LEFT}
        end={{ x: 1, y: 0.27 }}
        style={[styles.sheen, { opacity: tone.sheenOpacity }]}
      />
    </View>
  );
}

interface NativeQuintaraFlowCardProps {
  /**
   * Used as an index into both QUINTARA_FLOW_CARD_KEY and FLOW_CARD_ACTION, so a new variant needs
   * an entry in each.
   */
  variant: QuintaraFlowCardVariant;
  /** The text of the link that the card stands for. */
  fallbackLabel: string;
  /**
   * Runs on each press, after the click has been reported.
   */
  onActivate: () => void;
}

/** One wide button that leads into a flow of the brokerage. */
export function NativeQuintaraFlowCard({ variant, fallbackLabel, onActivate }: NativeQuintaraFlowCardProps) {
  const { t } = useTranslation('card');
  const reportClick = useChatCardClick();
  const tone = useIsDarkMode() ? DARK : LIGHT;

  // The common stem of both texts; `textOf` adds `.text` or `.action` to it.
  const key = `${QUINTARA_FLOW_CARD_I18N.nativePrefix}.${QUINTARA_FLOW_CARD_KEY[variant]}`;
  // A lookup that returns its own key counts as missing, and only then is the fallback shown. A
  // translation that is an empty string differs from the key, so it is shown as it is.
  const textOf = (name: string, fallback: string) => {
    const text = t(`${key}.${name}`);
    return text === `${key}.${name}` ? fallback : text;
  };
  const text = textOf('text', 'Quintara');
  // `||` rather than `??`, so that an empty label also gives way to the brand word and the button
  // is not left blank. The label matters only when the translation is missing.
  const action = textOf('action', fallbackLabel || 'Quintara');

  return (
    <Pressable
      role="button"
      onPress={() => {
        // Reported first, so that the report does not depend on what `onActivate` does, be it
        // leaving the screen or throwing.
        reportClick(FLOW_CARD_ACTION[variant]);
        onActivate();
      }}
      className="mt-1 mb-4 flex-row items-center overflow-hidden rounded-[20px] px-3.5 py-3"
      style={{
        borderWidth: 0.5,
        borderColor: tone.border,
        backgroundColor: tone.fill,
        boxShadow: styles.lift.boxShadow,
      }}
    >
      <CardSurface tone={tone} />
      <View className="mr-[14px] min-w-0 flex-1 flex-row items-center gap-[11px]">
        <View
          className="h-[38px] w-[38px] items-center justify-center rounded-[13px]"
          style={{ backgroundColor: tone.mark, borderWidth: 0.5, borderColor: tone.markBorder }}
        >
          {QUINTARA_BRAND_LOGO_URI !== '' && (
            <Image accessibilityLabel="" source={QUINTARA_BRAND_LOGO_URI} contentFit="contain" style={styles.logo} />
          )}
        </View>
        <Text numberOfLines={2} allowFontScaling={false} style={[styles.text, { color: tone.text }]}>
          {text}
        </Text>
      </View>
      <LinearGradient colors={tone.action} start={TOP_LEFT} end={BOTTOM_RIGHT} style={styles.action}>
        <Text numberOfLines={1} allowFontScaling={false} style={[styles.actionText, { color: tone.actionText }]}>
          {action}
        </Text>
        <LineIcon d="M4 12h16M13 5l7 7-7 7" size={13} strokeWidth={2.45} color={tone.actionText} />
      </LinearGradient>
    </Pressable>
  );
}

/**
 * The action has a radius of 19 at a height of 38, half of it, which makes its ends round; change
 * the two together. It ignores touches too, as the whole card is the button.
 */
const styles = StyleSheet.create({
  untouchable: { pointerEvents: 'none' },
  lift: { boxShadow: '0px 6px 18px rgba(16,18,24,0.06)' },
  tint: { position: 'absolute', top: 0.5, right: 0.5, bottom: 0.5, left: 0.5, borderRadius: 19.5 },
  sheen: { position: 'absolute', top: -8, right: -18, bottom: -8, width: 90, transform: [{ skewX: '-17deg' }] },
  logo: { width: 23, height: 29 },
  text: { flexShrink: 1, fontSize: 14, lineHeight: 18, fontWeight: '700', letterSpacing: -0.14 },
  action: {
    pointerEvents: 'none',
    flexShrink: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    height: 38,
    paddingHorizontal: 15,
    borderRadius: 19,
  },
  actionText: { fontSize: 13, lineHeight: 16, fontWeight: '700' },
});
