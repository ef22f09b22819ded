// Lengths are points, durations milliseconds, angles degrees. An easing lists the control points of a cubic Bézier.

/** The durations below are final: none is scaled again. */
export const HOT_TRADES_MOTION_DURATION_SCALE = 0.7;
export const hotTradesMotionMs = (ms: number) => Math.round(ms * HOT_TRADES_MOTION_DURATION_SCALE);

/** A card that comes to the front shows its cover over this time. */
export const HOT_COVER_REVEAL_MS = 720;
export const HOT_COVER_REVEAL_EASING_X1 = 0.16;
export const HOT_COVER_REVEAL_EASING_Y1 = 1;
export const HOT_COVER_REVEAL_EASING_X2 = 0.3;
export const HOT_COVER_REVEAL_EASING_Y2 = 1;
export const HOT_COVER_REVEAL_EASING = [
  HOT_COVER_REVEAL_EASING_X1,
  HOT_COVER_REVEAL_EASING_Y1,
  HOT_COVER_REVEAL_EASING_X2,
  HOT_COVER_REVEAL_EASING_Y2,
] as const;

export const HOT_STACK_EASING_X1 = 0.16;
export const HOT_STACK_EASING_Y1 = 1;
export const HOT_STACK_EASING_X2 = 0.3;
export const HOT_STACK_EASING_Y2 = 1;

export const HOT_MOTION_EXIT_AT = 0.38;
/** How far beyond the deck's edge a flying card ends. */
export const HOT_MOTION_EXIT_MARGIN_PX = 20;
export const HOT_MOTION_FLY_MAX_ROTATE_DEG = 12;

export const HOT_MOTION_CONFIG = {
  scale: HOT_TRADES_MOTION_DURATION_SCALE,
  tTotalMs: 720,
  tPromoteMs: 720,
  tStackOpacityMs: 336,
  exitAt: HOT_MOTION_EXIT_AT,
  exitMarginPx: HOT_MOTION_EXIT_MARGIN_PX,
  flyMaxRotateDeg: HOT_MOTION_FLY_MAX_ROTATE_DEG,
  easing: HOT_COVER_REVEAL_EASING,
} as const;

/** A card's change from one layer of the stack to another. */
export const HOT_STACK_TIMING = {
  transformMs: HOT_MOTION_CONFIG.tPromoteMs,
  opacityMs: HOT_MOTION_CONFIG.tStackOpacityMs,
  easing: HOT_MOTION_CONFIG.easing,
} as const;

export const HOT_DISMISS_FLY_MS = 270;
export const HOT_DISMISS_FLY_LIFT_Y_PX = 18;
/** Points per second squared, toward the exit. */
export const HOT_DISMISS_FLY_MIN_ACCEL = 800;
/** Points per second, toward the exit. */
export const HOT_DISMISS_FLY_MIN_V0 = 40;

export const HOT_DISMISS = {
  durationMs: HOT_DISMISS_FLY_MS,
  exitMarginPx: HOT_MOTION_EXIT_MARGIN_PX,
  flyLiftTranslateYPx: HOT_DISMISS_FLY_LIFT_Y_PX,
  flyMinAccel: HOT_DISMISS_FLY_MIN_ACCEL,
  flyMinV0: HOT_DISMISS_FLY_MIN_V0,
} as const;

export const HOT_VOTE_BLOOM_MS = 580;
export const HOT_VOTE_BLOOM_EASING = [0.16, 1, 0.3, 1] as const;
export const HOT_VOTE_BLOOM_TRANSLATE_Y = 28;
export const HOT_VOTE_BLOOM_SCALE_FROM = 0.72;

export const HOT_DEAL_IN = { durationMs: 420, translateYFrom: 12, translateYOvershoot: -2 } as const;
export const HOT_STANCE_POP_MS = 420;
export const HOT_STANCE_POP_EASING = [0.34, 1.56, 0.64, 1] as const;
export const HOT_STANCE_GLOW_MS = 500;

/** Durations that have to stay equal when the deck is tuned. */
export function assertMotionTimingAligned() {
  const rules: [number, number, string][] = [
    [HOT_MOTION_CONFIG.tPromoteMs, HOT_MOTION_CONFIG.tTotalMs, 'tPromoteMs must equal tTotalMs'],
    [HOT_STACK_TIMING.transformMs, HOT_COVER_REVEAL_MS, 'stack transformMs must equal cover reveal ms'],
    [HOT_DISMISS.durationMs, HOT_DISMISS_FLY_MS, 'dismiss durationMs must equal dismiss fly ms'],
  ];
  for (const [one, other, message] of rules) {
    if (one !== other) throw new Error(message);
  }
}
