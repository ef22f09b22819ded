import type { ReactNode } from 'react';
import Svg, { Circle, Path } from 'react-native-svg';

interface DrawerIconProps {
  color: string;
  size?: number;
}

interface GlyphProps extends DrawerIconProps {
  strokeWidth?: number;
  children: ReactNode;
}

function Glyph({ color, size = 15, strokeWidth = 2.35, children }: GlyphProps) {
  return (
    <Svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke={color}
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      {children}
    </Svg>
  );
}

export const DrawerHistoryPinIcon = (icon: DrawerIconProps) => (
  <Glyph {...icon}>
    <Path d="M8.5 3.5h7l-1 7.2 3 3.3v1.5h-11V14l3-3.3z" />
    <Path d="M12 15.5v5.5" />
  </Glyph>
);

export const DrawerHistoryRenameIcon = (icon: DrawerIconProps) => (
  <Glyph {...icon}>
    <Path d="M16.5 3.8a2 2 0 0 1 2.9 0l.3.3a2 2 0 0 1 0 2.9L8.6 18 4.2 19.3 5.5 15z" />
    <Path d="M13 21h7.5" />
  </Glyph>
);

export const DrawerHistoryTrashIcon = (icon: DrawerIconProps) => (
  <Glyph {...icon}>
    <Path d="M4 6.8h16" />
    <Path d="M9 6.5V4.8A1.3 1.3 0 0 1 10.3 3.5h3.4A1.3 1.3 0 0 1 15 4.8v1.7" />
    <Path d="m6 7 .8 12a1.6 1.6 0 0 0 1.6 1.5h7.2a1.6 1.6 0 0 0 1.6-1.5L18 7" />
    <Path d="M10 11.2v5M14 11.2v5" />
  </Glyph>
);

export const DrawerSearchIcon = (icon: DrawerIconProps) => (
  <Glyph {...icon}>
    <Circle cx={11} cy={11} r={7} />
    <Path d="m16.4 16.4 4.1 4.1" />
  </Glyph>
);

export const DrawerSettingsIcon = (icon: DrawerIconProps) => (
  <Glyph {...icon} strokeWidth={1.8}>
    <Circle cx={12} cy={12} r={3.1} />
    <Path d="M19.2 14.8a1.6 1.6 0 0 0 .3 1.8l.1.1a2 2 0 1 1-2.8 2.8l-.1-.1a1.6 1.6 0 0 0-2.7 1.1v.3a2 2 0 1 1-4 0v-.2a1.6 1.6 0 0 0-2.8-1.1l-.1.1a2 2 0 1 1-2.8-2.8l.1-.1a1.6 1.6 0 0 0-1.1-2.7h-.3a2 2 0 1 1 0-4h.2a1.6 1.6 0 0 0 1.1-2.8l-.1-.1a2 2 0 1 1 2.8-2.8l.1.1a1.6 1.6 0 0 0 2.7-1.1v-.3a2 2 0 1 1 4 0v.2a1.6 1.6 0 0 0 2.8 1.1l.1-.1a2 2 0 1 1 2.8 2.8l-.1.1a1.6 1.6 0 0 0 1.1 2.7h.3a2 2 0 1 1 0 4h-.2a1.6 1.6 0 0 0-1.4 1z" />
  </Glyph>
);
