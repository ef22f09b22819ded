import { LinearGradient } from 'expo-linear-gradient';
import Svg, { Path, Rect } from 'react-native-svg';

interface InkProps {
  color: string;
}

interface StrokeIconProps extends InkProps {
  size: number;
  width?: number;
  paths: readonly string[];
}

const StrokeIcon = ({ size, width = 2, color, paths }: StrokeIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none">
    {paths.map((d) => (
      <Path key={d} d={d} stroke={color} strokeWidth={width} strokeLinecap="round" strokeLinejoin="round" />
    ))}
  </Svg>
);

export const CancelEditIcon = ({ color }: InkProps) => (
  <StrokeIcon size={14} width={2.4} color={color} paths={['M5 5l14 14', 'M19 5 5 19']} />
);

export const MicrophoneIcon = ({ color }: InkProps) => (
  <StrokeIcon
    size={18}
    color={color}
    paths={['M12 3a3 3 0 0 1 3 3v5a3 3 0 0 1-6 0V6a3 3 0 0 1 3-3z', 'M5.5 11a6.5 6.5 0 0 0 13 0', 'M12 17.5V21']}
  />
);

export const VoiceCancelIcon = ({ color }: InkProps) => (
  <StrokeIcon size={14} width={2.2} color={color} paths={['M4 4.5v5.5h5.5', 'M4.6 10A8.2 8.2 0 1 1 4 14.2']} />
);

export const VoiceConfirmIcon = () => (
  <StrokeIcon size={16} width={2.6} color="#FFFFFF" paths={['M5 12.8l4.6 4.6L19.2 7.2']} />
);

/** The arrow points up when there is something to send. */
export const SendArrow = ({ ready, color }: InkProps & { ready: boolean }) =>
  ready ? (
    <Svg width={28} height={27} viewBox="0 0 29 28">
      <Path
        d="M13.4 6.5a1.55 1.55 0 0 1 2.2 0l6 6a1.5 1.5 0 0 1-2.12 2.12L16 11.15V20.5a1.5 1.5 0 0 1-3 0v-9.35l-3.48 3.47a1.5 1.5 0 0 1-2.12-2.12z"
        fill="#FFFFFF"
      />
    </Svg>
  ) : (
    <StrokeIcon size={20} color={color} paths={['M5 12h14', 'M13 6l6 6-6 6']} />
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
