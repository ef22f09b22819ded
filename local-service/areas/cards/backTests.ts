/*
 * Imitates a slow computation: starting a back-test only records when it will be ready, and the
 * points are made afresh on each read after that moment. Both routes build their map key with
 * keyOf, which also checks the caller against the user in the path. A test has to be started
 * before it can be read.
 */
import { data } from '../../replies';
import type { Call } from '../../router';
import type { ServiceParts } from '../../serviceParts';
import { accountData, callingUser } from '../accounts';
import { refuseOthers } from '../profile';

const COMPUTING_MS = 4000;
const DAY_MS = 86_400_000;
const POINTS = 60;

const TIMEFRAMES = new Map([
  ['1week', { days: 7, profitPercent: -0.0062 }],
  ['1month', { days: 30, profitPercent: 0.0148 }],
  ['3months', { days: 91, profitPercent: 0.0421 }],
  ['1year', { days: 365, profitPercent: 0.1234 }],
  ['5years', { days: 1826, profitPercent: 0.875 }],
]);

/** A line that wanders from nothing to the whole return. */
function backTest({ days, profitPercent }: { days: number; profitPercent: number }) {
  // One more than POINTS, since both the start and the end of the period have a point.
  const points = Array.from({ length: POINTS + 1 }, (_, index) => {
    const share = index / POINTS;
    // The first sine is zero at both ends, so the swing fades out there and the line runs from 0
    // to profitPercent. Adding days shifts the wave, which gives each timeframe its own shape.
    const swing = Math.sin(Math.PI * share) * (0.2 * Math.sin(index / 5 + days) + 0.06 * Math.sin(index * 1.7));
    return {
      start: Math.round(Date.now() - (1 - share) * days * DAY_MS),
      profitPercent: (share + swing) * profitPercent,
    };
  });
  return { profitPercent, points };
}

/** When each back-test is ready, by user and id. */
const backTestData = () => new Map<string, number>();

/** Back-tests of the portfolios in answers; each takes a while to compute. */
export function backTests({ routes, state }: ServiceParts) {
  const accounts = state.part(accountData);
  const readyTimes = state.part(backTestData);

  function keyOf({ headers, params }: Call, testId: unknown) {
    refuseOthers(callingUser(accounts(), headers), params.userId);
    // The id may be a number in the body but is text in the path; as strings, 12 and '12' give the
    // same key.
    return `${params.userId} ${String(testId)}`;
  }

  routes.signed('POST /bot/strategy/api/users/:userId/backTests', (call) => {
    const key = keyOf(call, call.body.testId);
    // Starting a test again keeps its first time, so repeated calls do not put off the result.
    if (!readyTimes().has(key)) readyTimes().set(key, Date.now() + COMPUTING_MS);
    return data(true);
  });

  routes.signed('GET /bot/strategy/api/users/:userId/backTests/:testId', (call) => {
    // A test that was never started counts as ready at Infinity, which means not yet. It gets
    // null, as does an unknown timeframe.
    const isReady = Date.now() >= (readyTimes().get(keyOf(call, call.params.testId)) ?? Infinity);
    const timeframe = TIMEFRAMES.get(call.query.get('timeframe') ?? '');
    return data(isReady && timeframe ? backTest(timeframe) : null);
  });
}
