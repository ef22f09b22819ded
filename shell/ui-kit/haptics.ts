import * as Haptics from 'expo-haptics';
import { Vibration } from 'react-native';

const SECOND_IMPACT_DELAY_MS = 110;
/** Pause, pulse, pause, pulse. */
const RECORD_WARNING_PATTERN = [0, 60, 48, 60];

// Nobody waits for an impact, and a phone without a vibrator must not cause an error.
async function impact(style: Haptics.ImpactFeedbackStyle) {
  try {
    await Haptics.impactAsync(style);
  } catch {}
}

export function hapticAnswerComplete() {
  void impact(Haptics.ImpactFeedbackStyle.Medium);
  setTimeout(() => void impact(Haptics.ImpactFeedbackStyle.Medium), SECOND_IMPACT_DELAY_MS);
}
export const hapticMessageLongPress = () => void impact(Haptics.ImpactFeedbackStyle.Light);
export const hapticHistoryLongPress = () => void impact(Haptics.ImpactFeedbackStyle.Light);
export const hapticVoiceRecordWarning = () => void Vibration.vibrate(RECORD_WARNING_PATTERN);

// These moments are silent. Screens report them all the same, so that a cue can be given here.
export function hapticHeaderIconTap() {}
export function hapticLinkTap() {}
export function hapticAskVeltaTap() {}
export function hapticDailyCardPageChange() {}
export function hapticHotCardFlyOut() {}
export function hapticDrawerDragStart() {}
export function hapticDrawerOpened() {}
