export function clamp01(value: number): number {
  'worklet';
  return Math.max(0, Math.min(1, value));
}

/** The value a share of the way between two others; never beyond either. */
export function lerp(from: number, to: number, share: number): number {
  'worklet';
  return from + (to - from) * clamp01(share);
}
