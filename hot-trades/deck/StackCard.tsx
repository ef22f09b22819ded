/*
 * Draws one card and moves it from shared values, without a React render per frame. selectCardPose
 * is read twice: a reaction steers the card's own layer values towards the pose, and the animated
 * style turns the pose into a transform. Flight and preview are computed straight from their
 * progress, while a card at rest in the stack is drawn from the layer values, which may still be
 * animating.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
  type WithTimingConfig,
} from 'react-native-reanimated';

import { outOfReach } from '@/platform/accessibility';

import { HomeHotTakeCard } from '../card/HomeHotTakeCard';
import type { AskFromHotCard } from '../card/useHotCardAsk';
import type { HotCard } from '../hotCards';
import { HOT_TRADES_STACK_PAD_Y, type HotTradesCardLayout } from '../motion/cardLayout';
import { hotDragRotateDeg } from '../motion/drag';
import { computeFlyOutDismissTransform, type DismissTransform } from '../motion/flight';
import { previewLayerForRole, previewZIndexForRole } from '../motion/preview';
import { stackLayerAtOffset } from '../motion/stackLayers';
import {
  HOT_COVER_REVEAL_EASING,
  HOT_COVER_REVEAL_MS,
  HOT_STACK_EASING_X1,
  HOT_STACK_EASING_X2,
  HOT_STACK_EASING_Y1,
  HOT_STACK_EASING_Y2,
} from '../motion/timing';
import { stackVisualTForOffset } from '../motion/visualT';
import { type Change, layerChange, selectCardPose, visualTChange } from './cardPose';
import type { DeckValues } from './deckValues';

/**
 * Easing.bezier takes x1, y1, x2, y2, which is not the order in which the constants are imported.
 */
const STACK_EASING = Easing.bezier(HOT_STACK_EASING_X1, HOT_STACK_EASING_Y1, HOT_STACK_EASING_X2, HOT_STACK_EASING_Y2);
const COVER_REVEAL = { duration: HOT_COVER_REVEAL_MS, easing: Easing.bezier(...HOT_COVER_REVEAL_EASING) };

/**
 * The deck's shared values arrive as props. They are made once for each deck, so they give memo no
 * reason to render again.
 */
interface StackCardProps extends DeckValues, HotTradesCardLayout {
  card: HotCard;
  index: number;
  /** How many cards lie before it. */
  stackOffset: number;
  stackWidth: number;
  onAskVelta: AskFromHotCard;
}

/**
 * On 'keep' it writes nothing, so that an animation already under way runs on; a write would
 * cancel it.
 */
function follow(value: SharedValue<number>, target: number, change: Change, timing: WithTimingConfig) {
  'worklet';
  if (change === 'set') value.set(target);
  else if (change === 'animate') value.set(withTiming(target, timing));
}

/**
 * Translation stands before scale and rotation, so the shift is measured in the unscaled,
 * unrotated space of the deck.
 */
function styleOf({ translateX, translateY, scale, rotateDeg, opacity, zIndex }: DismissTransform) {
  'worklet';
  return { zIndex, opacity, transform: [{ translateX }, { translateY }, { scale }, { rotate: `${rotateDeg}deg` }] };
}

/** Places and moves one card of the deck. */
export const StackCard = memo(function StackCard(props: StackCardProps) {
  // What is left over in values is the set of shared values that selectCardPose expects.
  const { card, index, stackOffset, cardWidth, cardLeft, cardHeight, stackWidth, onAskVelta, ...values } = props;
  // Serves as the starting point at mount. A later stackOffset does not reset these values; the
  // reaction below moves them.
  const firstLayer = stackLayerAtOffset(stackOffset);
  const layerTranslateYSv = useSharedValue(firstLayer.translateY);
  const layerScaleSv = useSharedValue(firstLayer.scale);
  const layerOpacitySv = useSharedValue(firstLayer.opacity);
  const stackVisualSv = useSharedValue(stackVisualTForOffset(stackOffset));

  // On the first run before is null, and the change functions then answer 'set', so a newly
  // mounted card does not slide in.
  useAnimatedReaction(
    () => selectCardPose(index, values),
    (pose, before) => {
      follow(stackVisualSv, pose.visualT, visualTChange(pose, before), COVER_REVEAL);
      // The layer values stand still during a flight or preview, and the style does not read them
      // then. Back in the stack, layerChange sets them at once because they are out of date.
      if (pose.kind !== 'stack') return;
      const { place, opacity } = layerChange(pose, before);
      const move = { duration: values.stackTransformMsSv.get(), easing: STACK_EASING };
      follow(layerTranslateYSv, pose.translateY, place, move);
      follow(layerScaleSv, pose.scale, place, move);
      follow(layerOpacitySv, pose.opacity, opacity, { duration: values.stackOpacityMsSv.get(), easing: STACK_EASING });
    },
  );

  const motion = useAnimatedStyle(() => {
    const pose = selectCardPose(index, values);
    if (pose.kind === 'flying') {
      // The angle at release is worked out from the same offset as during the drag, so the flight
      // takes over without a jump.
      const releaseX = values.dismissStartXSv.get();
      return styleOf(
        computeFlyOutDismissTransform({
          t: pose.progress,
          releaseX,
          releaseRotateDeg: hotDragRotateDeg(releaseX),
          dir: values.dismissDirSv.get(),
          layout: { cardWidth, cardLeft, stackWidth, exitMarginPx: values.dismissExitMarginPxSv.get() },
        }),
      );
    }
    // Cards in a preview grow towards their next layer but do not follow the finger sideways.
    if (pose.kind === 'preview') {
      const layer = previewLayerForRole(pose.role, pose.progress);
      return styleOf({ ...layer, translateX: 0, rotateDeg: 0, zIndex: previewZIndexForRole(pose.role) });
    }
    // Just the leading card reads dragX; otherwise the whole stack would slide with the finger.
    const leads = pose.stackOffset === 0;
    const translateX = leads ? values.dragX.get() : 0;
    return styleOf({
      translateX,
      translateY: leads ? 0 : layerTranslateYSv.get(),
      scale: layerScaleSv.get(),
      rotateDeg: hotDragRotateDeg(translateX),
      opacity: layerOpacitySv.get(),
      zIndex: pose.zIndex,
    });
  });

  // The cards behind reach out above the front one, the invisible ones too: a tap there must not ask about them.
  const isBehind = stackOffset > 0;
  return (
    <Animated.View
      testID="hot-card"
      aria-hidden={isBehind}
      {...outOfReach(isBehind)}
      style={[styles.card, isBehind && styles.behind, { left: cardLeft, width: cardWidth, height: cardHeight }, motion]}
    >
      <HomeHotTakeCard
        card={card}
        onAskVelta={onAskVelta}
        surface="hotTrades"
        stackVisualSv={stackVisualSv}
        cardPosition={index + 1}
      />
    </Animated.View>
  );
});

/**
 * All cards share one origin, and the transforms set them apart.
 */
const styles = StyleSheet.create({
  card: { position: 'absolute', top: HOT_TRADES_STACK_PAD_Y },
  behind: { pointerEvents: 'none' },
});
