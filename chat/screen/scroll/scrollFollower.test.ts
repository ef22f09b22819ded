import { createScrollFollowerState, type ScrollFollowerState, stepScrollFollower } from './scrollFollower';

const FRAME_MS = 16;

/** Runs the follower against a target that changes with time. */
function run(state: ScrollFollowerState, targetAt: (now: number) => number, from: number, until: number) {
  const states = [state];
  for (let now = from; now < until; now += FRAME_MS) {
    states.push(stepScrollFollower(states.at(-1)!, targetAt(now), now, FRAME_MS));
  }
  return states;
}

/** 20 points every 100 ms, for five seconds. */
const growth = (now: number) => Math.floor(Math.min(now, 5000) / 100) * 20;

test('trails a steadily growing target by a short lag, at its speed, and then comes to rest on it', () => {
  const growing = run(createScrollFollowerState(0, 0, -1), growth, 0, 5000);
  const end = growing.at(-1)!;
  expect(end.rate).toBeCloseTo(200, -2);
  expect(end.interval).toBeCloseTo(100, -1);
  const lags = growing.slice(200).map((state, index) => growth((200 + index - 1) * FRAME_MS) - state.y);
  expect(Math.min(...lags)).toBeGreaterThan(5);
  expect(Math.max(...lags)).toBeLessThan(60);
  const steps = growing.slice(1).map(({ y }, index) => y - growing[index]!.y);
  expect(Math.min(...steps)).toBeGreaterThanOrEqual(0);

  const resting = run(end, growth, 5008, 8000);
  expect(resting.at(-1)).toMatchObject({ y: 1000, rate: 0 });
});

test.each([
  ['a first target is only noted', -1, 0, { rate: 0, lastTargetAt: 1000 }],
  ['a target half a point ahead is reached at once', 0, 0.5, { y: 0.5 }],
  ['a target that moves back takes the view along', 0, -300, { y: -300, lastTarget: -300 }],
  ['no speed exceeds the limit', 0, 1_000_000, { y: 64 }],
])('%s', (_name, lastTargetAt, target, expected) => {
  expect(stepScrollFollower(createScrollFollowerState(0, 0, lastTargetAt), target, 1000, 16)).toMatchObject(expected);
});
