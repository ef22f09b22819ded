import Svg, { G, Path } from 'react-native-svg';

import { lineIcon } from '@/shell/ui-kit/icons';

interface IconProps {
  color: string;
}

/** Points down to what is open, and right where something can be opened. */
export const FoldChevron = ({ open, size, color }: IconProps & { open: boolean; size: number }) => (
  <Svg width={size} height={size} viewBox="0 0 10 10" fill="none">
    <Path
      d={open ? 'M1.8 3.4 5 6.6l3.2-3.2' : 'M3.4 1.8 6.6 5 3.4 8.2'}
      stroke={color}
      strokeWidth={1.6}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);

export const ThumbIcon = ({ down = false, filled, color }: IconProps & { down?: boolean; filled: boolean }) => (
  <Svg width={18} height={18} viewBox="0 0 20 20" fill="none">
    <G
      transform={down ? 'rotate(180 10 10)' : undefined}
      stroke={color}
      strokeWidth={1.5}
      strokeLinecap="round"
      strokeLinejoin="round"
      fill={filled ? color : 'transparent'}
    >
      <Path d="M6 9 9.2 2.6c1.3 0 2.3 1 2.3 2.3v2.8h4.2c1 0 1.8.9 1.6 1.9l-1.1 6.2c-.1.8-.8 1.4-1.6 1.4H4.3c-.9 0-1.6-.7-1.6-1.6v-5c0-.9.7-1.6 1.6-1.6H6z" />
      <Path d="M6 9v8.2" stroke={filled ? '#FFFFFF' : color} />
    </G>
  </Svg>
);

export const CopyIcon = lineIcon(
  'M11.7 8.5h5.6a3.2 3.2 0 0 1 3.2 3.2v5.6a3.2 3.2 0 0 1-3.2 3.2h-5.6a3.2 3.2 0 0 1-3.2-3.2v-5.6a3.2 3.2 0 0 1 3.2-3.2zM5.6 15.4A2.6 2.6 0 0 1 3.5 12.9V6.7a3.2 3.2 0 0 1 3.2-3.2h6.2a2.6 2.6 0 0 1 2.5 2.1',
  { size: 20 },
);
export const EditIcon = lineIcon(
  'M11.5 4.5H7.2a3.2 3.2 0 0 0-3.2 3.2v9.1A3.2 3.2 0 0 0 7.2 20h9.1a3.2 3.2 0 0 0 3.2-3.2v-4.3M17.7 3.7a1.9 1.9 0 0 1 2.7 2.7l-7.9 7.9-3.4.7.7-3.4z',
  { size: 20 },
);
export const DocumentIcon = lineIcon(
  'M13.5 3H7.6A2.6 2.6 0 0 0 5 5.6v12.8A2.6 2.6 0 0 0 7.6 21h8.8a2.6 2.6 0 0 0 2.6-2.6V8.5zM13.5 3v3.4a2.1 2.1 0 0 0 2.1 2.1H19M8.8 13h6.4M8.8 16.6h4',
  { size: 19 },
);
export const RefreshIcon = lineIcon('M3 12a9 9 0 0 1 15.4-6.4L21 8M21 3v5h-5M21 12a9 9 0 0 1-15.4 6.4L3 16M3 21v-5h5', {
  size: 16,
  strokeWidth: 2,
});
export const ArrowDownIcon = lineIcon('M12 5v14M6 13l6 6 6-6', { size: 20, strokeWidth: 2 });
