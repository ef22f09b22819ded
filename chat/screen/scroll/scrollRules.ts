/** A thinking panel that opens or closes must not move the list. */
export const AUTO_SCROLL_SUPPRESS_MS = 350;

// An answer is followed for most of a screen; from there on the person reads at their own pace.
export const FOLLOW_CAP_VIEWPORT_RATIO = 0.75;
export const FOLLOW_CAP_MIN_PX = 280;

/** Room kept free under a new question. */
export const STREAM_FILLER_VIEWPORT_RATIO = 0.35;
export const STREAM_FILLER_MIN_PX = 240;

export const PIN_BOTTOM_EPSILON_PX = 1;

// The follower trails a growing answer by a short lag, so that bursts of text become an even motion.
export const FOLLOW_RATE_SMOOTHING = 0.3;
export const FOLLOW_RATE_IDLE_MS = 400;
export const FOLLOW_LAG_MIN_S = 0.15;
export const FOLLOW_LAG_INTERVALS = 1.2;
export const FOLLOW_MAX_LAG_PX = 160;
export const FOLLOW_TAU_S = 0.6;
export const FOLLOW_SETTLE_TAU_S = 0.25;
export const FOLLOW_MAX_SPEED = 4000;
export const FOLLOW_MIN_SPEED = 60;
export const IDLE_FRAMES_BEFORE_STOP = 60;

export const canAutoScrollOnGrowth = (enabled: boolean, userScrolled: boolean, now: number, suppressUntil: number) =>
  enabled && !userScrolled && now >= suppressUntil;

/** The content height at which following ends. */
export const computeFollowUntilContentHeight = (contentHeight: number, viewportHeight: number): number | undefined =>
  contentHeight > 0 && viewportHeight > 0
    ? contentHeight + Math.max(viewportHeight * FOLLOW_CAP_VIEWPORT_RATIO, FOLLOW_CAP_MIN_PX)
    : undefined;

export const isFollowCapReached = (contentHeight: number, followUntil?: number | null) =>
  typeof followUntil === 'number' && contentHeight >= followUntil;

export const computeStreamFillerTarget = (viewportHeight: number) =>
  viewportHeight > 0 ? Math.max(viewportHeight * STREAM_FILLER_VIEWPORT_RATIO, STREAM_FILLER_MIN_PX) : 0;

export const shouldPinBottomScroll = (target: number, lastPinned: number, epsilon = PIN_BOTTOM_EPSILON_PX) =>
  Math.abs(target - lastPinned) >= epsilon;
