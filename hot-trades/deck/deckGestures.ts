/*
 * Turns the phases of a pan into writes to the deck's shared values. Begin and update prepare the
 * drag and its preview; the end either springs the card back or commits the swipe and starts a
 * flight. The index of the leaving card doubles as a lock: while it is set, a new touch changes
 * neither the active index nor the history. The history is a plain array changed in place, so the
 * handlers belong on the JS thread.
 */
import { Easing, withSpring, withTiming } from 'react-native-reanimated';

import { hapticHotCardFlyOut } from '@/shell/ui-kit/haptics';

import { computePanDragSample, hotDragReleaseVelocityX, hotDragTranslateX } from '../motion/drag';
import {
  computeDismissFlyKinematics,
  type DismissLayout,
  hotDismissExitTranslateX,
  NO_DISMISSING_INDEX,
} from '../motion/flight';
import {
  applyFlyHistoryAfterCommit,
  buildSwipePreviewTargets,
  type FlyHistory,
  reducePanEnd,
  type SwipeCommit,
} from '../motion/navigation';
import { HOT_SWIPE_SNAP_BACK_SPRING } from '../motion/swipeConstants';
import { type DeckValues, isFlyingOut } from './deckValues';

/** All that the gestures of one deck change. */
export interface Deck {
  values: DeckValues;
  flyHistory: FlyHistory;
}

interface Release {
  translationX: number;
  velocityX: number;
}

/**
 * Callers that have just set the index or total pass them in, since a shared value read on the JS
 * thread right after a write may still give the old number.
 */
function syncPreviewTargets(
  { values, flyHistory }: Deck,
  activeIndex = values.activeIndexSv.get(),
  total = values.stackTotalSv.get(),
) {
  const targets = buildSwipePreviewTargets(activeIndex, total, flyHistory);
  values.forwardIncomingSv.set(targets.forwardIncoming);
  values.forwardBehindSv.set(targets.forwardBehind);
  values.backIncomingSv.set(targets.backIncoming);
  values.backBehindSv.set(targets.backBehind);
}

function clearPreview(values: DeckValues) {
  values.dragPreviewProgressSv.set(0);
  values.dragPreviewDirSv.set(0);
}

/**
 * The preview ends at once, while the offset springs home.
 */
function snapBack(values: DeckValues) {
  clearPreview(values);
  values.dragX.set(withSpring(0, HOT_SWIPE_SNAP_BACK_SPRING));
}

/** The flight goes on from where the card is, at the speed that the card has. */
function flyOut(values: DeckValues, { outgoing, dir }: SwipeCommit, release: Release, layout: DismissLayout) {
  const { dismissingIndexSv, dismissStartXSv, dismissElapsedMsSv } = values;
  // The same mapping as during the drag, so the card does not jump at release.
  const startX = hotDragTranslateX(release.translationX);
  dismissingIndexSv.set(outgoing);
  dismissStartXSv.set(startX);
  values.dismissDirSv.set(dir);
  // At rest the elapsed time equals the full duration, so it must return to 0 or the flight would
  // begin at its end.
  dismissElapsedMsSv.set(0);
  // The new front card now reads dragX and would otherwise appear shifted by the old card's drag.
  values.dragX.set(0);
  hapticHotCardFlyOut();

  const margin = values.dismissExitMarginPxSv.get();
  const exitX = hotDismissExitTranslateX(startX, dir, layout.cardWidth, layout.cardLeft, layout.stackWidth, margin);
  const speed = hotDragReleaseVelocityX(release.translationX, release.velocityX);
  const { distance, v0, accel, durationMs } = computeDismissFlyKinematics(startX, exitX, speed);
  values.dismissFlyDistanceSv.set(distance);
  values.dismissFlyV0Sv.set(v0);
  values.dismissFlyAccelSv.set(accel);
  values.dismissFlyDurationMsSv.set(durationMs);
  // Linear because this is a clock in milliseconds; the speed and acceleration stored above shape
  // the motion.
  dismissElapsedMsSv.set(
    withTiming(durationMs, { duration: durationMs, easing: Easing.linear }, () => {
      // Lifts the lock for the next swipe. The callback ignores whether the timing finished, so a
      // cancelled one lifts it too.
      dismissingIndexSv.set(NO_DISMISSING_INDEX);
      dismissStartXSv.set(0);
      dismissElapsedMsSv.set(durationMs);
    }),
  );
}

/** Begins at the first card of a new list. A flight that is under way goes on to its end. */
export function resetDeck(deck: Deck, total: number) {
  // Empties the same array rather than replacing it, as the deck object is kept for life.
  deck.flyHistory.length = 0;
  deck.values.activeIndexSv.set(0);
  deck.values.stackTotalSv.set(total);
  syncPreviewTargets(deck, 0, total);
}

/** At every touch, also that of a plain tap. */
export function applyPanBeginFromGesture(deck: Deck) {
  if (isFlyingOut(deck.values)) return;
  clearPreview(deck.values);
  syncPreviewTargets(deck);
}

export function applyPanUpdateFromGesture(deck: Deck, translationX: number) {
  const { values } = deck;
  if (isFlyingOut(values)) return;
  const { dragX, previewDir, previewProgress } = computePanDragSample(translationX);
  values.dragX.set(dragX);
  values.dragPreviewDirSv.set(previewDir);
  values.dragPreviewProgressSv.set(previewProgress);
  // A touch that began during a flight was turned away at its start, so the targets are set here
  // as well.
  syncPreviewTargets(deck);
}

export function applyPanEndFromGesture(
  deck: Deck,
  release: Release,
  layout: DismissLayout,
  onCommit: (swipe: SwipeCommit) => void,
) {
  const { values, flyHistory } = deck;
  // The finger may have gone down before the flight ended, but its release still must not commit.
  if (isFlyingOut(values)) return snapBack(values);
  const { translationX, velocityX } = release;
  const total = values.stackTotalSv.get();
  const swipe = reducePanEnd({ translationX, velocityX, activeIndex: values.activeIndexSv.get(), total, flyHistory });
  if (swipe.kind === 'snapBack') return snapBack(values);

  // Comes before onCommit, which copies the history, and before the preview targets, which are
  // built from it.
  applyFlyHistoryAfterCommit(flyHistory, swipe.outgoing, swipe.dir, swipe.usedFlyHistory);
  clearPreview(values);
  values.activeIndexSv.set(swipe.next);
  onCommit(swipe);
  syncPreviewTargets(deck, swipe.next, total);
  flyOut(values, swipe, release, layout);
}

export function applyPanFinalizeFromGesture({ values }: Deck) {
  // Runs also for a touch that never became a pan and so gets no end. During a flight the preview
  // has already been cleared by the commit.
  if (!isFlyingOut(values)) clearPreview(values);
}
