import { View } from 'react-native';
import Animated, { interpolate, useAnimatedStyle } from 'react-native-reanimated';

import { Companion } from '../art/Companion';
import { type MarketToken, MarketTokenStrip } from '../art/MarketTokenStrip';
import { after, glide, SETTLE, usePlay } from '../motion';
import { onboardingStyles as styles } from '../onboardingStyles';

const STOPS = [0, 0.58, 0.82, 1];

interface MarketHeroProps {
  recessed: boolean;
  reducedMotion: boolean;
  tokens: readonly MarketToken[];
}

/** The mascot pops up, and gives way to the markets once one is chosen. */
export function MarketHero({ recessed, reducedMotion, tokens }: MarketHeroProps) {
  const entry = usePlay(() => after(40, glide(1, 560, SETTLE)), reducedMotion);
  const popUp = useAnimatedStyle(() => ({
    opacity: interpolate(entry.get(), STOPS, [0, 1, 1, 1]),
    transform: [
      { translateY: interpolate(entry.get(), STOPS, [14, -3, 1, 0]) },
      { scale: interpolate(entry.get(), STOPS, [0.55, 1.06, 0.99, 1]) },
      { rotate: `${interpolate(entry.get(), STOPS, [-6, 1, 0, 0])}deg` },
    ],
  }));
  return (
    <View style={styles.companionSlot}>
      <Animated.View style={popUp}>
        <Companion compact recessed={recessed} reducedMotion={reducedMotion} />
      </Animated.View>
      <MarketTokenStrip items={tokens} reducedMotion={reducedMotion} />
    </View>
  );
}
