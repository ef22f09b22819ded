import { Text } from 'react-native';
import Svg, { Path } from 'react-native-svg';

interface IconPart {
  d: string;
  /** Opacity of a fill in the icon's colour. */
  tint?: number;
  /** Opacity of the line. */
  line?: number;
  /** Holds whatever width the icon is asked for. */
  strokeWidth?: number;
}

const FINE = { strokeWidth: 1.65 };
const RING = 'M3 12a9 9 0 1 0 18 0 9 9 0 1 0-18 0';

const COMPASS: readonly IconPart[] = [
  { d: `${RING}M12 3v1.6M12 19.4V21M3 12h1.6M19.4 12H21`, ...FINE },
  { d: 'M15.8 8.2l-2.3 5.3-3-3z', tint: 0.35, ...FINE },
  { d: 'M8.2 15.8l2.3-5.3 3 3z', tint: 0.08, ...FINE },
];

/** Line drawings on a grid of 24 units. */
export const DESIGN_ICON_PATHS: Record<string, readonly IconPart[]> = {
  back: [{ d: 'M19 12H5M11 6l-6 6 6 6' }],
  book: [{ d: 'M12 6.5C10 4.8 6.5 4.4 3 5v13.5c3.5-.6 7-.2 9 1.5 2-1.7 5.5-2.1 9-1.5V5c-3.5-.6-7-.2-9 1.5V20' }],
  chart: [{ d: 'M4 20v-3M8 20v-5M12 20v-4M16 20v-6M20 20v-9M3.5 12.5l5-4.5 4 3L20.5 4' }],
  candles: [
    { d: 'M3.5 3.5v17h17M9.5 7v2.5M9.5 15v2.5M16.5 3.5V6M16.5 12.5V15' },
    { d: 'M7.5 9.5h4V15h-4zM14.5 6h4v6.5h-4z', tint: 0.12 },
  ],
  check: [{ d: 'M5 12.5l4.5 4.5L19 7.5' }],
  bell: [{ d: 'M6 10a6 6 0 0 1 12 0c0 4.5 1.2 6 2 7H4c.8-1 2-2.5 2-7zM10 20.2a2.5 2.5 0 0 0 4 0' }],
  zap: [{ d: 'M13.5 2.5L4.5 14h7l-1 7.5 9-11.5h-7z', tint: 0.1 }],
  sprout: [
    { d: 'M12 21V11M7.5 21h9' },
    { d: 'M12 15c-5 0-8-2.5-8-7 5 0 8 2.5 8 7zM12 11c0-4.5 3-7 8-7 0 4.5-3 7-8 7z', tint: 0.16 },
  ],
  wave: [
    { d: 'M3 16l6-6 4 4 8-8v14H3z', tint: 0.12, line: 0 },
    { d: 'M3 16l6-6 4 4 8-8M16 6h5v5' },
    { d: 'M3 20h18', line: 0.35 },
  ],
  exchange: [{ d: 'M3 9l9-5.5L21 9z', tint: 0.16 }, { d: 'M5.5 12v5.5M9.8 12v5.5M14.2 12v5.5M18.5 12v5.5M3 20.5h18' }],
  city: [
    { d: 'M4.5 20.5v-17h10v17', tint: 0.12 },
    { d: 'M14.5 10.5h5v10M2.5 20.5h19M7.5 7.5h.8M10.7 7.5h.8M7.5 11.5h.8M10.7 11.5h.8M8 20.5V16h3v4.5' },
  ],
  strategy: [
    { d: 'M2.5 12a3 3 0 1 0 6 0 3 3 0 1 0-6 0', tint: 0.2 },
    { d: 'M8.5 12H12M16 6h-2a2 2 0 0 0-2 2v8a2 2 0 0 0 2 2h2M16 3.5h5v5h-5zM16 15.5h5v5h-5z' },
  ],
  globe: [
    { d: RING, tint: 0.1, ...FINE },
    { d: 'M12 3c-5 5-5 13 0 18 5-5 5-13 0-18M4.2 7.8c5 2 10.6 2 15.6 0M4.2 16.2c5-2 10.6-2 15.6 0', ...FINE },
  ],
  compass: COMPASS,
};

const GLYPHS: Record<string, { text: string; fontSize?: number }> = {
  google: { text: 'G' },
  x: { text: '𝕏' },
  music: { text: '♪' },
  red: { text: '小红书', fontSize: 12 },
};

interface DesignIconProps {
  name: string;
  color?: string;
  size?: number;
  strokeWidth?: number;
}

/** A name that is not known draws the compass. */
export function DesignIcon({ name, color = '#657797', size = 22, strokeWidth = 1.65 }: DesignIconProps) {
  const glyph = GLYPHS[name];
  if (glyph) {
    return <Text style={{ color, fontSize: glyph.fontSize ?? size, fontWeight: '700' }}>{glyph.text}</Text>;
  }
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" aria-hidden>
      {(DESIGN_ICON_PATHS[name] ?? COMPASS).map((part) => (
        <Path
          key={part.d}
          d={part.d}
          fill={part.tint ? color : 'none'}
          fillOpacity={part.tint}
          stroke={color}
          strokeOpacity={part.line}
          strokeWidth={part.strokeWidth ?? strokeWidth}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      ))}
    </Svg>
  );
}
