/*
 * Table of checks for the rules that navigation and preview share: steps wrap at both ends of the
 * deck, an empty deck yields 0, and a drag gives roles to two cards at most. Each row holds a
 * title, a function to run and the value it must return, so one body serves them all.
 */
import { circularNext, circularPrevious } from './circle';
import { nextActiveIndex } from './drag';
import {
  canAdvanceToNext,
  canGoBack,
  initialMachineState,
  panEndSnapBackReason,
  peekBackBehindIndex,
} from './navigation';
import {
  isPreviewBehind,
  isPreviewIncoming,
  previewCardIndex,
  previewRoleForCard,
  previewVisualTEndpoints,
  promoteLayerAt,
} from './preview';

const CARDS = [0, 1, 2, 3, 4];
/**
 * Without speed the distance alone decides, which puts the limit between 58, still a snap back,
 * and 59.
 */
const release = (translationX: number) => ({ translationX, velocityX: 0, activeIndex: 0, total: 5, flyHistory: [] });

// The computations are wrapped in functions, so that one that throws fails under its own title.
// Roles read as numbers: 0 none, 1 incoming, 2 behind. With card 3 active, a drag forward gives
// card 4 the 1 and, across the seam, card 0 the 2.
test.each<[string, () => unknown, unknown]>([
  ['the first card follows the last', () => [circularNext(4, 5), nextActiveIndex(4, 1, 5)], [0, 0]],
  ['the last lies before the first', () => [circularPrevious(0, 5), nextActiveIndex(0, -1, 5)], [4, 4]],
  ['two steps back cross the seam', () => [5, 1].map((total) => previewCardIndex(0, -1, 2, total)), [3, 0]],
  ['an empty deck stays at 0', () => [circularNext(3, 0), circularPrevious(3, 0)], [0, 0]],
  ['only an empty deck cannot advance', () => [0, 5].map((total) => canAdvanceToNext(4, total)), [false, true]],
  ['a drag forward gives roles', () => CARDS.map((card) => previewRoleForCard(card, 3, 1, 5)), [2, 0, 0, 0, 1]],
  ['a resting finger gives none', () => CARDS.map((card) => previewRoleForCard(card, 3, 0, 5)), [0, 0, 0, 0, 0]],
  ['a drag back brings one card in', () => CARDS.filter((card) => isPreviewIncoming(card, 1, -1, 5)), [0]],
  ['a drag back puts one card behind it', () => CARDS.filter((card) => isPreviewBehind(card, 1, -1, 5)), [4]],
  ['the card behind brightens by one layer', () => previewVisualTEndpoints('behind'), { from: 0.58, to: 0.72 }],
  ['a rising card leads only at the end', () => [-1, 0.99, 1].map((t) => promoteLayerAt(t).zIndex), [6, 6, 8]],
  ['one flown card is a way back', () => [[], [0]].map(canGoBack), [false, true]],
  ['it takes two for a card behind it', () => [[2], [0, 1]].map(peekBackBehindIndex), [null, 0]],
  ['a short drag snaps back', () => [58, 59].map(release).map(panEndSnapBackReason), ['under-threshold', undefined]],
  ['no card flies at first', initialMachineState, expect.objectContaining({ phase: 'idle', dismissingIndex: null })],
])('%s', (_, compute, result) => expect(compute()).toEqual(result));
