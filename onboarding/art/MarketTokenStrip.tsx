import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { Easing, interpolate, useAnimatedStyle } from 'react-native-reanimated';

import { absoluteFillObject } from '@/service/utils/absoluteFillObject';
import { useLatest } from '@/service/utils/useLatest';

import { SETTLE, useGlide } from '../motion';
import type { ChoiceVisual } from '../onboardingCopy';
import { DesignIcon } from './DesignIcon';

/** From the middle of one slot to the middle of the next. */
export const MARKET_TOKEN_STEP = 56;

const DROP = Easing.bezier(0.25, 0.65, 0.3, 1);
const DROP_STOPS = [0, 0.68, 0.86, 1];
const EASE_OUT = Easing.out(Easing.ease);
const EXIT_MS = 180;

export interface MarketToken extends ChoiceVisual {
  value: string;
  title: string;
}

interface PlacedToken extends MarketToken {
  /** Its slot: 0 is the middle of the strip, left of it they are negative. */
  position: number;
  exiting?: boolean;
}

/** The items in a centred row; a token that is no longer among them stays in its slot to leave from there. */
const placeTokens = (items: readonly MarketToken[], before: readonly PlacedToken[]): PlacedToken[] => [
  ...items.map((item, index) => ({ ...item, position: index - (items.length - 1) / 2, exiting: false })),
  ...before
    .filter((token) => !items.some(({ value }) => value === token.value))
    .map((token) => ({ ...token, exiting: true })),
];

interface MarketTokenStripProps {
  items: readonly MarketToken[];
  reducedMotion?: boolean;
}

export function MarketTokenStrip({ items, reducedMotion = false }: MarketTokenStripProps) {
  const values = items.map(({ value }) => value).join('|');
  const [placedValues, setPlacedValues] = useState(values);
  const [tokens, setTokens] = useState(() => placeTokens(items, []));
  if (values !== placedValues) {
    setPlacedValues(values);
    setTokens(placeTokens(items, tokens));
  }
  const remove = (value: string) =>
    setTokens((shown) => shown.filter((token) => token.value !== value || !token.exiting));

  if (tokens.length === 0) return null;
  return (
    <View style={styles.strip}>
      {tokens.map((token) => (
        <MarketTokenView
          key={token.value}
          item={token}
          reducedMotion={reducedMotion}
          exiting={token.exiting}
          onExited={remove}
        />
      ))}
    </View>
  );
}

interface MarketTokenViewProps {
  item: PlacedToken;
  reducedMotion: boolean;
  exiting?: boolean;
  onExited: (value: string) => void;
}

export function MarketTokenView({ item, reducedMotion, exiting = false, onExited }: MarketTokenViewProps) {
  const x = useGlide(item.position * MARKET_TOKEN_STEP, reducedMotion ? 0 : 360, SETTLE);
  const drop = useGlide(1, reducedMotion ? 0 : 560, DROP, reducedMotion ? 1 : 0);
  const exit = useGlide(exiting ? 1 : 0, exiting && !reducedMotion ? EXIT_MS : 0, EASE_OUT, 0);
  const latestOnExited = useLatest(onExited);

  useEffect(() => {
    if (!exiting) return;
    const report = () => latestOnExited.current(item.value);
    if (reducedMotion) return report();
    const timer = setTimeout(report, EXIT_MS);
    return () => clearTimeout(timer);
  }, [exiting, reducedMotion, item.value, latestOnExited]);

  const motion = useAnimatedStyle(() => ({
    opacity: interpolate(drop.get(), DROP_STOPS, [0, 1, 1, 1]) * (1 - exit.get()),
    transform: [
      { translateX: x.get() },
      { translateY: interpolate(drop.get(), DROP_STOPS, [-28, 3, -1, 0]) + 8 * exit.get() },
      { scale: interpolate(drop.get(), DROP_STOPS, [0.86, 1.02, 1, 1]) - 0.1 * exit.get() },
      { rotate: `${interpolate(drop.get(), DROP_STOPS, [-5, 1, 0, 0])}deg` },
    ],
  }));

  return (
    <Animated.View style={[styles.token, motion]}>
      <View style={[styles.tile, { backgroundColor: item.wash, borderColor: item.border }]}>
        <DesignIcon name={item.icon} color={item.color} />
      </View>
      <Text numberOfLines={1} style={styles.title}>
        {item.title}
      </Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  strip: { ...absoluteFillObject, pointerEvents: 'none' },
  token: { position: 'absolute', left: '50%', top: 2, width: 48, height: 60, marginLeft: -24, alignItems: 'center' },
  tile: { width: 38, height: 38, borderRadius: 11, borderWidth: 1, alignItems: 'center', justifyContent: 'center' },
  // A title may be wider than the cell, as long as it keeps clear of its neighbours.
  title: {
    width: MARKET_TOKEN_STEP - 2,
    maxWidth: MARKET_TOKEN_STEP - 2,
    marginTop: 5,
    fontFamily: 'Geist_500Medium',
    fontSize: 10,
    color: '#62636F',
    textAlign: 'center',
  },
});
