/*
 * Pins the sampled frames at and just beside their borders, where a wrong comparison or a table
 * edited on one side only would show.
 */
import { sampleFlicker, sampleGlitch, sampleTear, sweepOffset, sweepOpacity } from './paperFrames';

test('row and tear bands rest, and jump together at the start of a burst', () => {
  // 0.1949 and 0.536 lie just before a burst, while 0.22 and 0.915 are the exact phases at which
  // one ends.
  for (const phase of [0, 0.1949, 0.22, 0.536, 0.915, 1]) {
    expect(sampleGlitch(phase)).toMatchObject({ tx: 0, skew: 0, opacity: 1, g1o: 0, g2o: 0 });
    expect(sampleTear(phase).opacity).toBe(0);
  }
  // 0.205 still gives the frame of 0.195, because a frame holds unchanged until the next one at
  // 0.206.
  expect([0.195, 0.205, 0.206].map((phase) => [sampleGlitch(phase).tx, sampleTear(phase).dx])).toEqual([
    [-2.7, 4],
    [-2.7, 4],
    [1.2, -3],
  ]);
});

test('a flicker includes its start and excludes its end', () => {
  expect([0, 0.171, 0.177, 0.178, 0.836, 0.844].map(sampleFlicker)).toEqual([0.23, 0.2, 0.2, 0.23, 0.3, 0.23]);
});

test('the light comes in above the card and has faded before it starts again', () => {
  expect([0, 0.12, 0.46, 0.8, 0.92, 1].map(sweepOpacity)).toEqual([0, 0.85, 1, 0.85, 0, 0]);
  // At a height of 200 the ends are -0.75 * 200 and 0.75 * 200.
  expect([sweepOffset(0, 200), sweepOffset(1, 200)]).toEqual([-150, 150]);
});
