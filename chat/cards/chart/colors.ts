export const CHART_CATEGORICAL = [
  '#3A83F7',
  '#00A240',
  '#E25509',
  '#FFC301',
  '#9250F7',
  '#22B3C4',
  '#E8739A',
  '#8C96A8',
];

export const CHART_SEMANTIC = {
  up: '#00A240',
  down: '#E25509',
  highlight: '#3A83F7',
  muted: 'rgba(58,131,247,0.42)',
  structure: '#2B3140',
  grid: 'rgba(17,20,24,0.052)',
};

export const CHART_COLORS = {
  up: CHART_SEMANTIC.up,
  down: CHART_SEMANTIC.down,
  blue: CHART_SEMANTIC.highlight,
  green: '#00A240',
  amber: '#F0A500',
  violet: '#9250F7',
  coral: '#F0674F',
  structure: CHART_SEMANTIC.structure,
};

/** Also the colour of labels, so the yellow is darker than that of `CHART_CATEGORICAL`. */
export const CHART_PALETTE = ['#3A83F7', '#00A240', '#E25509', '#F0A500', '#9250F7', '#22B3C4', '#E8739A', '#8C96A8'];

/** Starts again at the end of the list. */
export const colorAt = (index: number, colors: readonly string[] = CHART_PALETTE) =>
  colors[index % colors.length] ?? CHART_COLORS.blue;

export function hexToRgba(hex: string, opacity: number): string {
  const channels = [1, 3, 5].map((at) => parseInt(hex.slice(at, at + 2), 16));
  return `rgba(${channels.join(',')},${opacity})`;
}
