import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import Animated, { interpolate, useAnimatedStyle } from 'react-native-reanimated';

import { glide, SETTLE, useReplay } from '../motion';
import { onboardingStyles as styles } from '../onboardingStyles';

interface QuestionIntroProps {
  title: string;
  feedback: string;
  answered: boolean;
  companion: ReactNode;
  /** Changes whenever the answer does; empty while nothing is picked. */
  answerKey?: string;
  reducedMotion?: boolean;
  animateCompanion?: boolean;
}

export function QuestionIntro({
  title,
  feedback,
  answered,
  companion,
  answerKey = '',
  reducedMotion = false,
  animateCompanion = true,
}: QuestionIntroProps) {
  const reply = useReplay(() => glide(1, 420, SETTLE), `${answerKey}\n${feedback}`, reducedMotion || !answerKey);
  const rise = useAnimatedStyle(() => ({
    opacity: interpolate(reply.get(), [0, 0.28, 1], [0, 0, 1]),
    transform: [{ translateY: 8 * (1 - reply.get()) }],
  }));
  const bounce = useAnimatedStyle(() => ({
    transform: [
      { translateY: interpolate(reply.get(), [0, 0.45, 1], [6, -3, 0]) },
      { scale: interpolate(reply.get(), [0, 0.45, 1], [0.92, 1.06, 1]) },
    ],
  }));

  return (
    <View style={styles.intro}>
      <Animated.View style={[styles.companionSlot, animateCompanion && bounce]}>{companion}</Animated.View>
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <Animated.View style={rise}>
        <Text accessibilityLiveRegion="polite" style={[styles.feedback, answered && styles.feedbackAnswered]}>
          {feedback}
        </Text>
      </Animated.View>
    </View>
  );
}
