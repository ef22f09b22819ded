/** Up to this travel of the finger the card follows at the free factor, beyond it at the other. */
export const HOT_SWIPE_RUBBER_FREE_PX = 116;
export const HOT_SWIPE_RUBBER_FREE_FACTOR = 0.86;
export const HOT_SWIPE_RUBBER_OVER_FACTOR = 0.28;
/** Degrees for each point, up to the commit distance. */
export const HOT_SWIPE_ROTATE_FACTOR = 0.026;
export const HOT_SWIPE_MAX_ROTATE_DEG = 20;
export const HOT_SWIPE_PAST_COMMIT_TRANSLATE_FACTOR = 1.22;
export const HOT_SWIPE_PAST_COMMIT_ROTATE_FACTOR = 0.038;
export const HOT_SWIPE_MAX_ROTATE_DEG_PAST_COMMIT = 8.5;
/** A release beyond it always commits; a shorter drag needs both the speed and the least distance. */
export const HOT_SWIPE_COMMIT_DISTANCE_PX = 58;
export const HOT_SWIPE_COMMIT_VELOCITY_PX_PER_SEC = 340;
export const HOT_SWIPE_COMMIT_VELOCITY_MIN_DISTANCE_PX = 16;
export const HOT_SWIPE_ACTIVE_OFFSET_X_PX = 10;
/** After this upright travel the touch belongs to the feed. */
export const HOT_SWIPE_FAIL_OFFSET_Y_PX = 28;

export const HOT_SWIPE = {
  rubberFreePx: HOT_SWIPE_RUBBER_FREE_PX,
  rubberFreeFactor: HOT_SWIPE_RUBBER_FREE_FACTOR,
  rubberOverFactor: HOT_SWIPE_RUBBER_OVER_FACTOR,
  rotateFactor: HOT_SWIPE_ROTATE_FACTOR,
  maxRotateDeg: HOT_SWIPE_MAX_ROTATE_DEG,
  pastCommitTranslateFactor: HOT_SWIPE_PAST_COMMIT_TRANSLATE_FACTOR,
  pastCommitRotateFactor: HOT_SWIPE_PAST_COMMIT_ROTATE_FACTOR,
  maxRotateDegPastCommit: HOT_SWIPE_MAX_ROTATE_DEG_PAST_COMMIT,
  commitDistancePx: HOT_SWIPE_COMMIT_DISTANCE_PX,
  commitVelocityPxPerSec: HOT_SWIPE_COMMIT_VELOCITY_PX_PER_SEC,
  commitVelocityMinDistancePx: HOT_SWIPE_COMMIT_VELOCITY_MIN_DISTANCE_PX,
  activeOffsetXPx: HOT_SWIPE_ACTIVE_OFFSET_X_PX,
  failOffsetYPx: HOT_SWIPE_FAIL_OFFSET_Y_PX,
} as const;

export const HOT_SWIPE_SNAP_BACK_DAMPING = 22;
export const HOT_SWIPE_SNAP_BACK_STIFFNESS = 320;
export const HOT_SWIPE_SNAP_BACK_MASS = 0.85;

/** Brings back a card whose drag ends without a commit. */
export const HOT_SWIPE_SNAP_BACK_SPRING = {
  damping: HOT_SWIPE_SNAP_BACK_DAMPING,
  stiffness: HOT_SWIPE_SNAP_BACK_STIFFNESS,
  mass: HOT_SWIPE_SNAP_BACK_MASS,
} as const;

/** Travel of the finger over which the preview runs from 0 to 1. */
export const HOT_DRAG_PREVIEW_RANGE_PX = 58;
export const HOT_DRAG_PREVIEW_MIN_PROGRESS = 0.02;
export const HOT_PREVIEW_ROLE_NONE = 0;
export const HOT_PREVIEW_ROLE_INCOMING = 1;
export const HOT_PREVIEW_ROLE_BEHIND = 2;
export const PREVIEW_ROLE_INCOMING = HOT_PREVIEW_ROLE_INCOMING;
export const PREVIEW_ROLE_BEHIND = HOT_PREVIEW_ROLE_BEHIND;
export const HOT_PREVIEW_INCOMING_Z = 7;
export const HOT_PREVIEW_BEHIND_Z = 5;
