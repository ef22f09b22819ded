import { LinearGradient } from 'expo-linear-gradient';
import Svg, { Path, Rect } from 'react-native-svg';

import { lineIcon } from '@/shell/ui-kit/icons';

export const CancelEditIcon = lineIcon('M5 5l14 14M19 5 5 19', { size: 14, strokeWidth: 2.4 });
export const MicrophoneIcon = lineIcon(
  'M12 3a3 3 0 0 1 3 3v5a3 3 0 0 1-6 0V6a3 3 0 0 1 3-3zM5.5 11a6.5 6.5 0 0 0 13 0M12 17.5V21',
  { size: 18, strokeWidth: 2 },
);
export const VoiceCancelIcon = lineIcon('M4 4.5v5.5h5.5M4.6 10A8.2 8.2 0 1 1 4 14.2', { size: 14, strokeWidth: 2.2 });
export const VoiceConfirmIcon = lineIcon('M5 12.8l4.6 4.6L19.2 7.2', { size: 16, strokeWidth: 2.6, color: '#FFFFFF' });
const ArrowRight = lineIcon('M5 12h14M13 6l6 6-6 6', { size: 20, strokeWidth: 2 });

/** The arrow points up when there is something to send. */
export const SendArrow = ({ ready, color }: { ready: boolean; color: string }) =>
  ready ? (
    <Svg width={28} height={27} viewBox="0 0 29 28">
      <Path
        d="M13.4 6.5a1.55 1.55 0 0 1 2.2 0l6 6a1.5 1.5 0 0 1-2.12 2.12L16 11.15V20.5a1.5 1.5 0 0 1-3 0v-9.35l-3.48 3.47a1.5 1.5 0 0 1-2.12-2.12z"
        fill="#FFFFFF"
      />
    </Svg>
  ) : (
    <ArrowRight color={color} />
  );

export const StopSquare = () => (
  <Svg width={11.5} height={11.5} viewBox="0 0 11.5 11.5">
    <Rect width={11.5} height={11.5} rx={2} fill="#FFFFFF" />
  </Svg>
);

/** A soft light on the upper edge of a pale button. */
export const AndroidBtnInset = () => (
  <LinearGradient
    colors={['rgba(255,255,255,0.92)', 'rgba(255,255,255,0)']}
    style={{ position: 'absolute', top: 0, left: 0, right: 0, height: 12, pointerEvents: 'none' }}
  />
);
