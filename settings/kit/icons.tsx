import Svg, { Circle, Path } from 'react-native-svg';

import { type IconProps, LineIcon } from '@/shell/ui-kit/icons';

interface SettingsIconProps extends IconProps {
  strokeWidth?: number;
}

const ROW_ICON = { size: 17, color: '#666', strokeWidth: 2.1 };
const RING = 'M2 12a10 10 0 1 0 20 0 10 10 0 1 0-20 0';

function settingsIcon(d: string, look?: SettingsIconProps) {
  const usual = { ...ROW_ICON, ...look };
  return function SettingsIcon({ size, color, strokeWidth }: SettingsIconProps) {
    return (
      <LineIcon
        d={d}
        size={size ?? usual.size}
        color={color ?? usual.color}
        strokeWidth={strokeWidth ?? usual.strokeWidth}
      />
    );
  };
}

export const IconChevronRight = settingsIcon('M9 5l7 7-7 7', { size: 14, color: '#999', strokeWidth: 2.5 });
export const IconBack = settingsIcon('M20 12H4M11 5l-7 7 7 7', { size: 16, color: 'currentColor', strokeWidth: 2.3 });
export const IconLanguage = settingsIcon(`${RING}M2 12h20M12 2c5.5 5.5 5.5 14.5 0 20M12 2c-5.5 5.5-5.5 14.5 0 20`);
export const IconOta = settingsIcon('M4 14v4a3 3 0 0 0 3 3h10a3 3 0 0 0 3-3v-4M12 15V3M7.5 7.5L12 3l4.5 4.5');
export const IconLogout = settingsIcon('M10 3H6a3 3 0 0 0-3 3v12a3 3 0 0 0 3 3h4M10 12h11M16.5 7.5L21 12l-4.5 4.5', {
  color: '#E03535',
});
export const IconPrivacy = settingsIcon('M12 2l8 3v7c0 4.5-3.2 8-8 10-4.8-2-8-5.5-8-10V5zM8.5 12l2.5 2.5 4.5-5');
export const IconImageCache = settingsIcon(
  'M2 11a10 10 0 0 1 18.5-4.5M21 2.5v4.5h-4.5M22 13a10 10 0 0 1-18.5 4.5M3 21.5V17h4.5M8 14l2.5-3 3 3.5 2.5-1.5M14.5 9.5h.01',
);
export const IconDeleteAccount = settingsIcon(
  'M3 6h18M9 6V3h6v3M5.5 6l1 13.2a2 2 0 0 0 2 1.8h7a2 2 0 0 0 2-1.8l1-13.2M10 11v5.5M14 11v5.5',
  { color: '#999' },
);

export const IconAbout = ({
  size = ROW_ICON.size,
  color = ROW_ICON.color,
  strokeWidth = ROW_ICON.strokeWidth,
}: SettingsIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none" aria-hidden>
    <Path
      d={`${RING}M12 11.5v5`}
      stroke={color}
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
    <Circle cx={12} cy={7.75} r={1.25} fill={color} />
  </Svg>
);
