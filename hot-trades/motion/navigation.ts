import { shouldCommitSwipe, type SwipeDirection, swipeDirection } from './drag';

/** The indices of the cards that flew away forward, oldest first. */
export type FlyHistory = number[];

export interface PanEndInput {
  translationX: number;
  velocityX: number;
  activeIndex: number;
  total: number;
  flyHistory: readonly number[];
}

export interface SwipeCommit {
  kind: 'commit';
  outgoing: number;
  next: number;
  dir: SwipeDirection;
  /** The travel of the finger, not the offset of the card. */
  releaseX: number;
  usedFlyHistory: boolean;
}

export type PanEndDecision = { kind: 'snapBack' } | SwipeCommit;

/** The cards that a drag in either direction brings forward; -1 in a deck without cards. */
export interface SwipePreviewTargets {
  forwardIncoming: number;
  forwardBehind: number;
  backIncoming: number;
  backBehind: number;
}

const MOUNTED_AHEAD = 5;

export const circularOffset = (index: number, delta: number, total: number) =>
  total <= 0 ? 0 : (((index + delta) % total) + total) % total;

export const nextIndexAfterAdvance = (index: number, total: number) => circularOffset(index, 1, total);

export const peekBackIndex = (flyHistory: readonly number[]) => flyHistory.at(-1) ?? null;

export const popBackIndex = (flyHistory: FlyHistory) => flyHistory.pop() ?? null;

export function pushFlyAway(flyHistory: FlyHistory, index: number) {
  flyHistory.push(index);
}

export const resolveBackIndex = (activeIndex: number, total: number, flyHistory: readonly number[]) =>
  peekBackIndex(flyHistory) ?? circularOffset(activeIndex, -1, total);

export const resolveBackBehindIndex = (activeIndex: number, total: number, flyHistory: readonly number[]) =>
  flyHistory.at(-2) ?? circularOffset(activeIndex, -2, total);

export function reducePanEnd({ translationX, velocityX, activeIndex, total, flyHistory }: PanEndInput): PanEndDecision {
  if (!shouldCommitSwipe(translationX, velocityX)) return { kind: 'snapBack' };
  const dir = swipeDirection(translationX);
  return {
    kind: 'commit',
    outgoing: activeIndex,
    next: dir > 0 ? nextIndexAfterAdvance(activeIndex, total) : resolveBackIndex(activeIndex, total, flyHistory),
    dir,
    releaseX: translationX,
    usedFlyHistory: dir < 0 && peekBackIndex(flyHistory) !== null,
  };
}

/** Changes the history in place. */
export function applyFlyHistoryAfterCommit(
  flyHistory: FlyHistory,
  outgoing: number,
  dir: number,
  usedFlyHistory: boolean,
) {
  if (dir > 0) pushFlyAway(flyHistory, outgoing);
  else if (usedFlyHistory) popBackIndex(flyHistory);
}

export function buildSwipePreviewTargets(
  activeIndex: number,
  total: number,
  flyHistory: readonly number[],
): SwipePreviewTargets {
  if (total <= 0) return { forwardIncoming: -1, forwardBehind: -1, backIncoming: -1, backBehind: -1 };
  return {
    forwardIncoming: nextIndexAfterAdvance(activeIndex, total),
    forwardBehind: circularOffset(activeIndex, 2, total),
    backIncoming: resolveBackIndex(activeIndex, total, flyHistory),
    backBehind: resolveBackBehindIndex(activeIndex, total, flyHistory),
  };
}

/** The active card and those after it, none twice. */
export const indicesFrom = (activeIndex: number, count: number, total: number) =>
  Array.from({ length: Math.min(count, total) }, (_, step) => circularOffset(activeIndex, step, total));

/** Every card that the next swipe can show, and those that may still be flying. */
export function mountedCardIndices(
  activeIndex: number,
  total: number,
  flyHistory: readonly number[],
  recentlyFlown: readonly number[],
): ReadonlySet<number> {
  const { backIncoming, backBehind } = buildSwipePreviewTargets(activeIndex, total, flyHistory);
  return new Set([...indicesFrom(activeIndex, MOUNTED_AHEAD, total), backIncoming, backBehind, ...recentlyFlown]);
}
