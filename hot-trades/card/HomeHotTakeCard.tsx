import { LinearGradient } from 'expo-linear-gradient';
import { memo, type ReactNode, useEffect } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

import { useTranslation } from '@/i18n/useTranslation';
import { nameBesideText } from '@/platform/accessibility';

import {
  HOT_TRADES_CARD_BORDER_COLOR,
  HOT_TRADES_CARD_BORDER_WIDTH,
  HOT_TRADES_CARD_SHADOW,
  HOT_TRADES_VOTE_GLOW,
} from '../cardConstants';
import type { HotCard } from '../hotCards';
import { HOT_TRADES_CARD_RADIUS } from '../motion/cardLayout';
import { lerp } from '../motion/interpolation';
import {
  HOT_VOTE_BLOOM_EASING,
  HOT_VOTE_BLOOM_MS,
  HOT_VOTE_BLOOM_SCALE_FROM,
  HOT_VOTE_BLOOM_TRANSLATE_Y,
} from '../motion/timing';
import { contentDimOverlayAlpha, contentOpacityForVisualT } from '../motion/visualT';
import { FavoriteVoteGlow, type HotCardSurface } from './FavoriteVoteGlow';
import { HotCardArtBackground } from './HotCardArtBackground';
import { HotCardText } from './HotCardText';
import { StanceRow } from './StanceRow';
import { type AskFromHotCard, useHotCardAsk } from './useHotCardAsk';

const BLOOM = { duration: HOT_VOTE_BLOOM_MS, easing: Easing.bezier(...HOT_VOTE_BLOOM_EASING) };
const TOP_SHEEN = ['rgba(255,255,255,0.2)', 'rgba(255,255,255,0)'] as const;

interface HomeHotTakeCardProps {
  card: HotCard;
  onAskVelta: AskFromHotCard;
  surface?: HotCardSurface;
  /** The card's visual t. Without it nothing is drawn. */
  stackVisualSv?: SharedValue<number>;
  /** Its place in the deck's list, counted from 1. */
  cardPosition: number;
}

interface HotTradesCardBodyProps extends HomeHotTakeCardProps {
  stackVisualSv: SharedValue<number>;
  agreed: boolean;
  showGlow: boolean;
  glowLeft: number;
}

/** Rises once, when it appears. A change of stance only moves it. */
function Bloom({ left, children }: { left: number; children: ReactNode }) {
  const bloom = useSharedValue(0);
  useEffect(() => bloom.set(withTiming(1, BLOOM)), [bloom]);
  const rise = useAnimatedStyle(() => ({
    opacity: bloom.get(),
    transform: [
      { translateY: lerp(HOT_VOTE_BLOOM_TRANSLATE_Y, 0, bloom.get()) },
      { scale: lerp(HOT_VOTE_BLOOM_SCALE_FROM, 1, bloom.get()) },
    ],
  }));
  return (
    <Animated.View testID="hot-card-glow" aria-hidden style={[styles.glow, { left }, rise]}>
      {children}
    </Animated.View>
  );
}

export function HotTradesCardBody(props: HotTradesCardBodyProps) {
  const { card, stackVisualSv, agreed, showGlow, glowLeft, surface, cardPosition, onAskVelta } = props;
  const { t } = useTranslation('feed');
  const label = t('hotTakeAnalyzeStrategy');
  const { ask, askByText } = useHotCardAsk(card, cardPosition, onAskVelta);
  const fade = useAnimatedStyle(() => ({ opacity: contentOpacityForVisualT(stackVisualSv.get()) }));
  const dim = useAnimatedStyle(() => ({ opacity: contentDimOverlayAlpha(stackVisualSv.get()) }));

  return (
    <View style={styles.card}>
      <View style={styles.clip}>
        <HotCardArtBackground theme={card.artTheme} coverImageUrl={card.coverImageUrl} stackVisualSv={stackVisualSv} />
        {showGlow && (
          <Bloom left={glowLeft}>
            <FavoriteVoteGlow uid={card.id} vote={agreed ? 'agree' : 'disagree'} surface={surface} />
          </Bloom>
        )}
        <Animated.View style={[styles.content, fade]}>
          <Animated.View style={[StyleSheet.absoluteFill, styles.dim, dim]} />
          <Pressable
            role="button"
            {...nameBesideText(label, card.title_interactive)}
            onPress={askByText}
            className="flex-1"
          >
            <HotCardText card={card} />
          </Pressable>
          <StanceRow variant="hotTrades" nextLabel={label} onNext={ask} />
        </Animated.View>
        <LinearGradient colors={TOP_SHEEN} style={styles.sheen} />
      </View>
      <View style={[StyleSheet.absoluteFill, styles.border]} />
    </View>
  );
}

/** The face of one hot card. It shows the stance that the service holds, and has no control to change it. */
export const HomeHotTakeCard = memo(function HomeHotTakeCard({ stackVisualSv, ...props }: HomeHotTakeCardProps) {
  if (!stackVisualSv) return null;
  const { userAction } = props.card;
  const agreed = userAction === 'agree';
  return (
    <HotTradesCardBody
      {...props}
      stackVisualSv={stackVisualSv}
      agreed={agreed}
      showGlow={agreed || userAction === 'disagree'}
      glowLeft={agreed ? HOT_TRADES_VOTE_GLOW.leftAgree : HOT_TRADES_VOTE_GLOW.leftDisagree}
    />
  );
});

const styles = StyleSheet.create({
  // Android casts the shadow of a background only.
  card: { flex: 1, borderRadius: HOT_TRADES_CARD_RADIUS, backgroundColor: '#090a0e', ...HOT_TRADES_CARD_SHADOW },
  clip: { flex: 1, borderRadius: HOT_TRADES_CARD_RADIUS, overflow: 'hidden' },
  glow: {
    position: 'absolute',
    bottom: HOT_TRADES_VOTE_GLOW.bottom,
    width: HOT_TRADES_VOTE_GLOW.width,
    height: HOT_TRADES_VOTE_GLOW.height,
    pointerEvents: 'none',
  },
  content: { flex: 1, padding: 16 },
  dim: { backgroundColor: '#000000', pointerEvents: 'none' },
  sheen: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: 1,
    borderTopLeftRadius: HOT_TRADES_CARD_RADIUS - HOT_TRADES_CARD_BORDER_WIDTH,
    borderTopRightRadius: HOT_TRADES_CARD_RADIUS - HOT_TRADES_CARD_BORDER_WIDTH,
    pointerEvents: 'none',
  },
  border: {
    borderRadius: HOT_TRADES_CARD_RADIUS,
    borderWidth: HOT_TRADES_CARD_BORDER_WIDTH,
    borderColor: HOT_TRADES_CARD_BORDER_COLOR,
    pointerEvents: 'none',
  },
});
