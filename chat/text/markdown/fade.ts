import { collectGraphemes } from 'unicode-segmenter/grapheme';

/** How long one grapheme takes to reach full opacity. */
export const FADE_MS = 220;
export const FADE_MIN_OPACITY = 0.15;
/** Opacities are rounded to multiples of 1/8, so that neighbours share a span. */
export const FADE_LEVELS = 8;
export const FADE_MOUNT_GRAPHEMES = 12;
export const FADE_MOUNT_SPREAD_MS = 120;
export const FADE_TICK_MS = 90;

export interface FadeTrack {
  text: string;
  graphemes: string[];
  /** When each grapheme was revealed; minus infinity for those shown from the start. */
  stamps: number[];
  /** When graphemes were last added. */
  lastAt: number;
}

export interface FadeSpan {
  text: string;
  opacity: number;
}

export const splitGraphemes = (text: string): string[] => collectGraphemes(text);

/** `count` times that are spread evenly over the stretch after `from`, the last one at its end. */
const spread = (count: number, from: number, duration: number) =>
  Array.from({ length: count }, (_, index) => from + ((index + 1) / count) * duration);

export function advanceFadeTrack(
  track: FadeTrack | null | undefined,
  text: string,
  now: number,
  split: (text: string) => string[],
): FadeTrack {
  if (track?.text === text) return track;
  const graphemes = split(text);
  if (!track) {
    const fading = Math.min(FADE_MOUNT_GRAPHEMES, graphemes.length);
    const shown = Array.from({ length: graphemes.length - fading }, () => -Infinity);
    const stamps = [...shown, ...spread(fading, now - FADE_MOUNT_SPREAD_MS, FADE_MOUNT_SPREAD_MS)];
    return { text, graphemes, stamps, lastAt: now };
  }
  let common = 0;
  while (common < graphemes.length && graphemes[common] === track.graphemes[common]) common += 1;
  const added = graphemes.length - common;
  const from = Math.max(track.lastAt, now - FADE_MS);
  const stamps = [...track.stamps.slice(0, common), ...spread(added, from, Math.max(0, now - from))];
  return { text, graphemes, stamps, lastAt: added > 0 ? now : track.lastAt };
}

export function fadeOpacityAt(age: number, minOpacity = FADE_MIN_OPACITY): number {
  if (Number.isNaN(age) || age >= FADE_MS) return 1;
  const t = Math.max(0, age) / FADE_MS;
  const eased = minOpacity + (1 - minOpacity) * t * t * (3 - 2 * t);
  return Math.min(1, Math.max(minOpacity, Math.round(eased * FADE_LEVELS) / FADE_LEVELS));
}

export function buildFadeSpans(
  track: FadeTrack,
  now: number,
  { minOpacity = FADE_MIN_OPACITY }: { minOpacity?: number } = {},
): { spans: FadeSpan[]; pending: boolean } {
  const spans: FadeSpan[] = [];
  track.graphemes.forEach((grapheme, index) => {
    const opacity = fadeOpacityAt(now - track.stamps[index]!, minOpacity);
    const last = spans.at(-1);
    if (last?.opacity === opacity) last.text += grapheme;
    else spans.push({ text: grapheme, opacity });
  });
  return { spans, pending: spans.some(({ opacity }) => opacity < 1) };
}
