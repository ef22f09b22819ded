import Svg, { G, Path, Rect } from 'react-native-svg';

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

const MENU_STROKE = { strokeWidth: 1.85, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

export const CopyIcon = ({ color }: IconProps) => (
  <Svg width={20} height={20} viewBox="0 0 24 24" fill="none">
    <Rect x={8.5} y={8.5} width={12} height={12} rx={3.2} stroke={color} {...MENU_STROKE} />
    <Path
      d="M5.6 15.4A2.6 2.6 0 0 1 3.5 12.9V6.7a3.2 3.2 0 0 1 3.2-3.2h6.2a2.6 2.6 0 0 1 2.5 2.1"
      stroke={color}
      {...MENU_STROKE}
    />
  </Svg>
);

export const EditIcon = ({ color }: IconProps) => (
  <Svg width={20} height={20} viewBox="0 0 24 24" fill="none">
    <Path
      d="M11.5 4.5H7.2a3.2 3.2 0 0 0-3.2 3.2v9.1A3.2 3.2 0 0 0 7.2 20h9.1a3.2 3.2 0 0 0 3.2-3.2v-4.3"
      stroke={color}
      {...MENU_STROKE}
    />
    <Path d="M17.7 3.7a1.9 1.9 0 0 1 2.7 2.7l-7.9 7.9-3.4.7.7-3.4z" stroke={color} {...MENU_STROKE} />
  </Svg>
);

export const DocumentIcon = ({ color }: IconProps) => (
  <Svg width={19} height={19} viewBox="0 0 24 24" fill="none">
    <Path
      d="M13.5 3H7.6A2.6 2.6 0 0 0 5 5.6v12.8A2.6 2.6 0 0 0 7.6 21h8.8a2.6 2.6 0 0 0 2.6-2.6V8.5z"
      stroke={color}
      {...MENU_STROKE}
    />
    <Path d="M13.5 3v3.4a2.1 2.1 0 0 0 2.1 2.1H19M8.8 13h6.4M8.8 16.6h4" stroke={color} {...MENU_STROKE} />
  </Svg>
);

export const RefreshIcon = ({ color }: IconProps) => (
  <Svg width={16} height={16} viewBox="0 0 24 24" fill="none">
    <Path
      d="M3 12a9 9 0 0 1 15.4-6.4L21 8M21 3v5h-5M21 12a9 9 0 0 1-15.4 6.4L3 16M3 21v-5h5"
      stroke={color}
      strokeWidth={2}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);
