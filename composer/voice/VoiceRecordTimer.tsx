import { Text } from 'react-native';

import { formatVoiceRecordElapsed, isVoiceRecordWarning } from './voiceText';

interface VoiceRecordTimerProps {
  elapsedMs: number;
  isDark: boolean;
}

export function VoiceRecordTimer({ elapsedMs, isDark }: VoiceRecordTimerProps) {
  const elapsed = formatVoiceRecordElapsed(elapsedMs);
  const calm = isDark ? 'rgba(250,250,250,0.72)' : 'rgba(0,0,0,0.72)';
  return (
    <Text
      accessibilityLabel={`Recording time ${elapsed}`}
      allowFontScaling={false}
      className="font-geist-medium"
      style={{
        minWidth: 38,
        fontSize: 13,
        fontVariant: ['tabular-nums'],
        textAlign: 'right',
        color: isVoiceRecordWarning(elapsedMs) ? '#E03535' : calm,
      }}
    >
      {elapsed}
    </Text>
  );
}
