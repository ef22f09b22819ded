import Svg, { Path } from 'react-native-svg';

export interface IconProps {
  color?: string;
  size?: number;
}

interface LineIconProps extends IconProps {
  /** The lines, on a box of 24 units. */
  d: string;
  strokeWidth?: number;
}

export const LineIcon = ({ d, color = '#000000', size = 24, strokeWidth = 1.8 }: LineIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none" aria-hidden>
    <Path d={d} stroke={color} strokeWidth={strokeWidth} strokeLinecap="round" strokeLinejoin="round" />
  </Svg>
);

/** A component for one drawing, with a size and a line width of its own. */
export const lineIcon = (d: string, look?: Omit<LineIconProps, 'd'>) =>
  function Icon(props: IconProps) {
    return <LineIcon d={d} {...look} {...props} />;
  };

export const BackIcon = lineIcon('M15 5l-7 7 7 7');
export const CloseIcon = lineIcon('M6 6l12 12M18 6L6 18');
export const SearchIcon = lineIcon('M4 11a7 7 0 1 0 14 0 7 7 0 1 0-14 0M16.4 16.4l4.1 4.1', {
  size: 15,
  strokeWidth: 2.35,
});
