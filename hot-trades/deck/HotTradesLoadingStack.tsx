/*
 * Draws three grey cards in the places of the deck's first three layers. Position and scale come
 * from the same hotTradesCardLayout and stackLayerAtOffset that the real cards use, so a change
 * there moves both. The front layer alone carries placeholder blocks for text and buttons.
 */
import { View } from 'react-native';

import { useContentWidth } from '@/shell/ui-kit/contentFrame';

import {
  HOT_TRADES_CARD_RADIUS,
  HOT_TRADES_STACK_EXTRA_HEIGHT,
  HOT_TRADES_STACK_PAD_Y,
  type HotTradesCardLayout,
  hotTradesCardLayout,
} from '../motion/cardLayout';
import { stackLayerAtOffset } from '../motion/stackLayers';

/**
 * Indexed by depth, the front card first. These opacities are the skeleton's own; the layer
 * function gives just the shift, scale and z-index here.
 */
const LOOK_AT_DEPTH = [
  { opacity: 1, backgroundColor: '#EEEFF2', boxShadow: '0 10px 24px rgba(20,24,32,0.08)' },
  { opacity: 0.82, backgroundColor: '#E2E4E9', boxShadow: '0 4px 12px rgba(20,24,32,0.04)' },
  { opacity: 0.58, backgroundColor: '#D6D9E0', boxShadow: '0 4px 12px rgba(20,24,32,0.04)' },
] as const;
/**
 * Paints the deepest first, so that the order of painting agrees with the z-indices.
 */
const BACK_TO_FRONT = [2, 1, 0] as const;

/**
 * A percentage is taken of the parent's width, so the text lines scale with the card.
 */
const Block = ({ width, height }: { width: number | `${number}%`; height: number }) => (
  <View className="rounded-full bg-black/5" style={{ width, height }} />
);

export const HotTradesLoadingCardContent = () => (
  <View className="flex-1 justify-between p-4">
    <View className="flex-row items-center justify-between">
      <View className="flex-row items-center gap-1.5">
        <Block width={64} height={23} />
        <Block width={52} height={10} />
      </View>
      <Block width={28} height={28} />
    </View>
    <View className="gap-2">
      <Block width="92%" height={20} />
      <Block width="64%" height={20} />
      <View className="mb-[18px] mt-2">
        <Block width={112} height={24} />
      </View>
      <Block width="100%" height={44} />
    </View>
  </View>
);

/**
 * The depth serves both as the stack offset and as the index of the look. The look is spread last,
 * so a key added there would win over one set above it.
 */
export function HotTradesLoadingLayer({ depth, layout }: { depth: 0 | 1 | 2; layout: HotTradesCardLayout }) {
  const { translateY, scale, zIndex } = stackLayerAtOffset(depth);
  return (
    <View
      style={{
        position: 'absolute',
        top: HOT_TRADES_STACK_PAD_Y + translateY,
        left: layout.cardLeft,
        width: layout.cardWidth,
        height: layout.cardHeight,
        borderRadius: HOT_TRADES_CARD_RADIUS,
        transform: [{ scale }],
        zIndex,
        ...LOOK_AT_DEPTH[depth],
      }}
    >
      {depth === 0 && <HotTradesLoadingCardContent />}
    </View>
  );
}

/** As high as the deck, so that nothing below moves when the cards come. */
export function HotTradesLoadingStack() {
  // Measures the same content width as the deck, so both get the same card height.
  const layout = hotTradesCardLayout(useContentWidth());
  return (
    <View
      testID="hot-trades-skeleton"
      aria-hidden
      style={{ height: layout.cardHeight + HOT_TRADES_STACK_EXTRA_HEIGHT, pointerEvents: 'none' }}
    >
      {BACK_TO_FRONT.map((depth) => (
        <HotTradesLoadingLayer key={depth} depth={depth} layout={layout} />
      ))}
    </View>
  );
}
