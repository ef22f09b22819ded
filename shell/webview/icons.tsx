import Svg, { Path } from 'react-native-svg';

const lineIcon = (...paths: string[]) =>
  function LineIcon({ size = 24, color = '#000000' }: { size?: number; color?: string }) {
    return (
      <Svg width={size} height={size} viewBox="0 0 24 24" fill="none">
        {paths.map((d) => (
          <Path key={d} d={d} stroke={color} strokeWidth={1.8} strokeLinecap="round" strokeLinejoin="round" />
        ))}
      </Svg>
    );
  };

export const BackIcon = lineIcon('M15 5l-7 7 7 7');
export const CloseIcon = lineIcon('M6 6l12 12', 'M18 6L6 18');
export const ShareIcon = lineIcon('M12 15V4', 'M8.5 7.5L12 4l3.5 3.5', 'M7 11H5.5v9h13v-9H17');
export const ShieldIcon = lineIcon(
  'M12 3l7.5 3v5.5c0 4.5-3 7.8-7.5 9.5-4.5-1.7-7.5-5-7.5-9.5V6z',
  'M12 8v4.5',
  'M12 15.8v.100',
);
export const CloudOfflineIcon = lineIcon(
  'M4 4l16 16',
  'M9.5 6.3A6 6 0 0 1 17.7 11 4 4 0 0 1 20.4 17.3',
  'M6.6 9.2A5.9 5.9 0 0 0 6.3 11 4 4 0 0 0 7 19h10',
);
