import { makeMutable } from 'react-native-reanimated';

import {
  AUTO_MS,
  clampInertiaVelocity,
  coastStep,
  normalizeTrackTx,
  startTrackAuto,
  stopTrackAuto,
} from './marqueeMotion';

test('offsets fold into one period', () => {
  expect([0, -304, -305, 4, 608].map((x) => normalizeTrackTx(x, 304))).toEqual([0, 0, -1, -300, 0]);
});

test('a resumed scroll keeps its speed', () => {
  jest.useFakeTimers();
  const autoTx = makeMutable(-200);
  startTrackAuto(autoTx, 400);
  jest.advanceTimersByTime(AUTO_MS / 4);
  expect(autoTx.value).toBeCloseTo(-300, 0);
  stopTrackAuto(autoTx);
});

test('the hardest fling coasts about 495 points, and a late frame counts 64 ms', () => {
  let travelled = 0;
  for (let velocity = clampInertiaVelocity(9); velocity !== 0;) {
    const step = coastStep(velocity, null);
    travelled += step.distance;
    velocity = step.velocity;
  }
  expect(travelled).toBeCloseTo(495, -1);
  expect(coastStep(-1, 200).distance).toBe(-64);
});
