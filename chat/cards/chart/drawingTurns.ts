import type { RefObject } from 'react';
import { Dimensions, type View } from 'react-native';

import { atNextFrame } from '@/platform/frames';

interface Turn {
  /** How far the chart lies out of view; none until it is measured. */
  distance: number;
  draw: () => void;
}

const waiting = new Set<Turn>();
let isRunning = false;

function drawNext() {
  const next = [...waiting].reduce<Turn | undefined>(
    (nearest, turn) => (nearest && nearest.distance <= turn.distance ? nearest : turn),
    undefined,
  );
  isRunning = next !== undefined;
  if (!next) return;
  waiting.delete(next);
  next.draw();
  atNextFrame(drawNext);
}

/** Drawing a chart takes long: one has its turn in each frame, those in view first. Call the result to give it up. */
export function awaitTurn(place: RefObject<View | null>, draw: () => void): () => void {
  const turn: Turn = { distance: Infinity, draw };
  place.current?.measureInWindow((_x, top, _width, height) => {
    turn.distance = Math.max(0, -(top + height), top - Dimensions.get('window').height);
  });
  waiting.add(turn);
  if (!isRunning) {
    isRunning = true;
    atNextFrame(drawNext);
  }
  return () => void waiting.delete(turn);
}
