import { circularNext, circularOffset, circularPrevious } from './circle';
import { shouldCommitSwipe, type SwipeDirection, swipeDirection } from './drag';

/** The indices of the cards that flew away forward, oldest first. */
export type FlyHistory = number[];

interface PanEndInput {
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

/** Where a swipe stands, as one plain record. */
export interface HotStackMachineState {
  phase: 'idle' | 'dragging' | 'flying';
  activeIndex: number;
  dismissingIndex: number | null;
  /** 1 when no card flies. */
  dismissProgress: number;
}

const MOUNTED_AHEAD = 5;

export const initialMachineState = (): HotStackMachineState => ({
  phase: 'idle',
  activeIndex: 0,
  dismissingIndex: null,
  dismissProgress: 1,
});

/** In a circle every card has a next one. */
export const canAdvanceToNext = (_index: number, total: number) => total > 0;

export const nextIndexAfterAdvance = circularNext;

/** Whether there is a way to retrace. Without one, a swipe back goes on around the circle. */
export const canGoBack = (flyHistory: readonly number[]) => flyHistory.length > 0;

export const peekBackIndex = (flyHistory: readonly number[]) => flyHistory.at(-1) ?? null;

export const peekBackBehindIndex = (flyHistory: readonly number[]) => flyHistory.at(-2) ?? null;

export const popBackIndex = (flyHistory: FlyHistory) => flyHistory.pop() ?? null;

export function pushFlyAway(flyHistory: FlyHistory, index: number) {
  flyHistory.push(index);
}

export const resolveBackIndex = (activeIndex: number, total: number, flyHistory: readonly number[]) =>
  peekBackIndex(flyHistory) ?? circularPrevious(activeIndex, total);

export const resolveBackBehindIndex = (activeIndex: number, total: number, flyHistory: readonly number[]) =>
  peekBackBehindIndex(flyHistory) ?? circularOffset(activeIndex, -2, total);

/** Nothing for a release that commits. */
export const panEndSnapBackReason = ({ translationX, velocityX }: PanEndInput) =>
  shouldCommitSwipe(translationX, velocityX) ? undefined : 'under-threshold';

export function reducePanEnd(input: PanEndInput): PanEndDecision {
  if (panEndSnapBackReason(input)) return { kind: 'snapBack' };
  const { translationX, activeIndex, total, flyHistory } = input;
  const dir = swipeDirection(translationX);
  return {
    kind: 'commit',
    outgoing: activeIndex,
    next: dir > 0 ? nextIndexAfterAdvance(activeIndex, total) : resolveBackIndex(activeIndex, total, flyHistory),
    dir,
    releaseX: translationX,
    usedFlyHistory: dir < 0 && canGoBack(flyHistory),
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
