type DailyCardKind = 'morning' | 'holding' | 'edu';

export interface DailyAccent {
  kind: DailyCardKind;
  accent: string;
  /** The accent as a faint tint. */
  accentSoft: string;
}

const ACCENTS: Record<DailyCardKind, DailyAccent> = {
  morning: { kind: 'morning', accent: '#2D6BFF', accentSoft: 'rgba(45,107,255,0.09)' },
  holding: { kind: 'holding', accent: '#159C58', accentSoft: 'rgba(21,156,88,0.1)' },
  edu: { kind: 'edu', accent: '#6D5CFF', accentSoft: 'rgba(109,92,255,0.1)' },
};

const KICKER_TEXT: Record<DailyCardKind, string> = {
  morning: 'rgba(45,90,180,0.85)',
  holding: 'rgba(21,120,72,0.85)',
  edu: 'rgba(90,78,200,0.85)',
};

const TICKER_SHADOW = '0 4px 10px rgba(30,40,60,0.05)';

export const DAILY_TICKER_DEFAULT_STYLE = {
  backgroundColor: 'rgba(255,255,255,0.72)',
  borderColor: 'rgba(35,44,62,0.11)',
  color: 'rgba(18,24,34,0.76)',
  boxShadow: TICKER_SHADOW,
};
export const DAILY_TICKER_HOLDING_STYLE = {
  backgroundColor: 'rgba(229,249,238,0.78)',
  borderColor: 'rgba(21,156,88,0.18)',
  color: '#137A45',
  boxShadow: TICKER_SHADOW,
};

export const DAILY_CARD_BORDER_COLOR = 'rgba(255,255,255,0.9)';
export const DAILY_CARD_SHADOW = '0 0 0 1px rgba(30,40,60,0.05), 0 12px 28px rgba(30,40,60,0.08)';
/** Runs at 55 degrees. */
export const DAILY_CARD_BASE_GRADIENT = {
  colors: ['#FFFFFF', '#F8FAFD', '#F3F6FB'],
  start: { x: 0.09, y: 0.79 },
  end: { x: 0.91, y: 0.21 },
} as const;
export const DAILY_CARD_WARM_RADIAL = { cx: '8%', cy: '0%', r: '60%', color: '#FFE3C2', opacity: 0.42 };
export const DAILY_CARD_BLUE_RADIAL = { cx: '96%', cy: '2%', r: '62%', color: '#B9D2FF', opacity: 0.42 };
export const DAILY_CARD_OVERLAY_TOP = {
  colors: ['rgba(255,255,255,0.4)', 'rgba(255,255,255,0)'],
  locations: [0, 0.3],
} as const;
export const DAILY_CARD_OVERLAY_TINT = 'rgba(255,255,255,0.12)';

export const DAILY_FOOTER_BORDER_COLOR = 'rgba(39,48,66,0.07)';
export const DAILY_FOOTER_GRADIENT = ['rgba(255,255,255,0.7)', 'rgba(246,248,252,0.7)'] as const;
export const DAILY_PROGRESS_DOT_INACTIVE = 'rgba(33,40,52,0.16)';
export const DAILY_NAV_DISABLED_OPACITY = 0.24;
export const DAILY_NAV_ICON_STROKE = 'rgba(21,27,36,0.8)';
export const DAILY_NAV_COUNTER_TEXT_COLOR = 'rgba(21,27,36,0.68)';
export const DAILY_NAV_COUNTER_GRADIENT = ['#FFFFFF', '#F6F8FB'] as const;
export const DAILY_NAV_BTN = { width: 26, height: 26, borderRadius: 9 } as const;
export const DAILY_NAV_COUNTER = {
  minWidth: 42,
  height: 26,
  borderRadius: 9,
  paddingHorizontal: 6,
  borderWidth: 1,
} as const;
export const DAILY_NAV_PILL = { flexDirection: 'row', gap: 2, padding: 3, borderRadius: 999, borderWidth: 1 } as const;

export const DAILY_ACTIONS_MARGIN_TOP = 13;
export const DAILY_ACTIONS_GAP = 8;
/** Makes the buttons after it begin a new row. */
export const DAILY_ACTIONS_ROW_BREAK = { width: '100%', height: 0, marginTop: -2 } as const;
export const DAILY_ACT_GRADIENT_AXIS = { start: { x: 0.5, y: 0 }, end: { x: 0.5, y: 1 } } as const;

function readColor(color: string) {
  if (color === 'transparent') return { channels: [0, 0, 0], alpha: 0 };
  const value = Number.parseInt(color.replace('#', ''), 16);
  return { channels: [(value >> 16) & 255, (value >> 8) & 255, value & 255], alpha: 1 };
}

/** `weight` of the first colour and the rest of the second; each is six hexadecimal digits or "transparent". */
export function mixSrgbColor(first: string, second: string, weight: number): string {
  const a = readColor(first);
  const b = readColor(second);
  if (b.alpha === 0) return `rgba(${a.channels.join(',')},${weight})`;
  const mix = (ofA: number, ofB: number) => ofA * weight + ofB * (1 - weight);
  const channels = a.channels.map((channel, at) => Math.round(mix(channel, b.channels[at]!)));
  const alpha = mix(a.alpha, b.alpha);
  if (alpha < 1) return `rgba(${channels.join(',')},${alpha})`;
  return `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
}

export function resolveDailyAccent(tag?: string | null): DailyAccent {
  if (tag === 'investor_education_card') return ACCENTS.edu;
  return tag === 'positions_card' ? ACCENTS.holding : ACCENTS.morning;
}

export const resolveDailyKickerStyle = ({ kind }: DailyAccent) => ({
  backgroundColor: ACCENTS[kind].accentSoft,
  borderColor: mixSrgbColor(ACCENTS[kind].accent, 'transparent', 0.18),
  color: KICKER_TEXT[kind],
});

export const resolveDailyTickerStyle = ({ kind }: DailyAccent) =>
  kind === 'holding' ? DAILY_TICKER_HOLDING_STYLE : DAILY_TICKER_DEFAULT_STYLE;

export const resolveDailyMetricTokens = (accent: string) => ({
  color: mixSrgbColor(accent, '#2D3440', 0.48),
  fontFamily: 'Geist_800ExtraBold',
  paddingHorizontal: 1,
});

export const resolveDailyProgressDotShadow = (accent: string) => mixSrgbColor(accent, 'transparent', 0.36);

export const resolveDailyWhyTokens = () => ({
  color: 'rgba(33,40,52,0.78)',
  backgroundColor: 'rgba(39,48,66,0.05)',
  borderColor: 'rgba(39,48,66,0.07)',
  pressedBackgroundColor: 'rgba(255,255,255,0.9)',
});

export const resolveDailyActIndexStyle = ({ accent, accentSoft }: DailyAccent) => ({
  backgroundColor: accentSoft,
  color: mixSrgbColor(accent, '#1B2230', 0.72),
});

export const resolveDailyActTokens = (accent: DailyAccent) => ({
  gradientColors: ['rgba(255,255,255,0.96)', 'rgba(249,251,254,0.9)'] as const,
  borderColor: 'rgba(39,48,66,0.1)',
  labelColor: 'rgba(21,27,36,0.86)',
  indexColor: resolveDailyActIndexStyle(accent).color,
  boxShadow: '0 3px 8px rgba(30,40,60,0.05)',
});

export const resolveDailyActPressedTokens = ({ accent }: DailyAccent) => ({
  gradientColors: ['#FFFFFF', '#FFFFFF'] as const,
  borderColor: mixSrgbColor(accent, '#FFFFFF', 0.32),
  labelColor: '#0C1118',
  boxShadow: `0 6px 16px ${mixSrgbColor(accent, 'transparent', 0.08)}`,
});
