import { LinearGradient } from 'expo-linear-gradient';
import { Pressable, Text, View } from 'react-native';

import { clamp } from '@/service/utils/clamp';
import { COMPLETION_STEP, NICKNAME_STEP } from '@/session/onboarding/onboardingModel';

import { DesignIcon } from './art/DesignIcon';
import { onboardingStyles as styles } from './onboardingStyles';

/** Without the notification step, the nickname step takes its place in the count. */
export function onboardingProgressMeta(step: number, includesNotification: boolean) {
  const total = includesNotification ? 6 : 5;
  const behind = includesNotification ? step : Math.min(step, NICKNAME_STEP - 1);
  return { total, current: clamp(behind + 1, 1, total), fillRatio: clamp(behind / total, 0, 1) };
}

const twoDigits = (count: number) => String(count).padStart(2, '0');

interface ProgressHeaderProps {
  step: number;
  busy: boolean;
  backLabel: string;
  topInset: number;
  onBack: () => void;
  includesNotification?: boolean;
}

export function ProgressHeader({
  step,
  busy,
  backLabel,
  topInset,
  onBack,
  includesNotification = true,
}: ProgressHeaderProps) {
  if (step >= COMPLETION_STEP) return null;
  const { total, current, fillRatio } = onboardingProgressMeta(step, includesNotification);
  return (
    <View style={[styles.header, { marginTop: Math.max(topInset, 12) }]}>
      {step > 0 && (
        <Pressable role="button" aria-label={backLabel} disabled={busy} onPress={onBack} style={styles.back}>
          <View style={styles.backDisc}>
            <DesignIcon name="back" color="#62636F" size={19} />
          </View>
        </Pressable>
      )}
      <View
        accessible
        role="progressbar"
        aria-label={`${current} / ${total}`}
        aria-valuemin={0}
        aria-valuemax={total}
        aria-valuenow={Math.min(step, total)}
        style={styles.track}
      >
        <LinearGradient
          colors={['#4060FF', '#8E80F4', '#D6A9F4']}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 0 }}
          style={[styles.bar, { width: `${fillRatio * 100}%` }]}
        />
      </View>
      <View style={styles.counter}>
        <Text style={styles.counterCurrent}>{twoDigits(current)}</Text>
        <View style={styles.counterStroke} />
        <Text style={styles.counterTotal}>{twoDigits(total)}</Text>
      </View>
    </View>
  );
}
