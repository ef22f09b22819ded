import { useEffect, useMemo, useState } from 'react';

import { onReturnOrReconnect } from '@/service/utils/onReturnOrReconnect';
import { useLatest } from '@/service/utils/useLatest';
import { watchUser } from '@/session/authStore';

import { type BackTest, createBackTests, getBackTest } from '../cardApi';
import { useBlockSettingStore } from '../stores/blockSettingStore';
import { ensureBackTestData, generatePortfolioStrategyId } from './backTests';
import type { PortfolioDetail } from './portfolioData';

/** One value, so that a back-test never stands under another timeframe than its own. */
interface Shown {
  timeframe: string;
  isLoading: boolean;
  backTest?: BackTest | null;
}

const blockSettings = () => useBlockSettingStore.getState();

/** Nothing once somebody else is signed in. Never fails: the flow that starts beside this read reports what is wrong. */
async function readAtOnce(userId: string, strategyId: string, timeframe: string) {
  const isSameUser = watchUser();
  try {
    const backTest = await getBackTest(userId, strategyId, timeframe);
    return isSameUser() ? backTest : undefined;
  } catch {
    return undefined;
  }
}

/** The back-test of an answer's portfolio, for the timeframe that the person has chosen in that answer. */
export function useBackTest(answerId: string, userId: string, portfolioDetails: PortfolioDetail[]) {
  // The first text of an answer bears the answer's own id until a second one follows.
  const blockId = answerId.replace(/-r0$/, '');
  const strategyId = useMemo(() => generatePortfolioStrategyId(blockId, portfolioDetails), [blockId, portfolioDetails]);
  const [shown, setShown] = useState<Shown>(() => ({
    timeframe: blockSettings().getBlockSetting(blockId).defaultBackTestTimeframe,
    isLoading: true,
  }));
  const { timeframe } = shown;
  const [attempt, setAttempt] = useState(0);
  const hasNone = !shown.isLoading && !shown.backTest;
  const latest = useLatest({ userId, strategyId });

  useEffect(() => {
    let isCurrent = true;
    const finish = (outcome?: Pick<Shown, 'backTest'>) =>
      setShown((now) => (now.timeframe === timeframe ? { ...now, ...outcome, isLoading: false } : now));
    ensureBackTestData({ userId, strategyId, timeframe, portfolioDetails, getBackTest, createBackTests }).then(
      (backTest) => isCurrent && finish({ backTest }),
      (error: unknown) => {
        if (!isCurrent) return;
        console.error('Failed to load the back-test', error);
        finish();
      },
    );
    return () => {
      isCurrent = false;
    };
  }, [userId, strategyId, timeframe, portfolioDetails, attempt]);

  useEffect(() => {
    if (!hasNone) return undefined;
    return onReturnOrReconnect(() => {
      setShown((now) => ({ ...now, isLoading: true }));
      setAttempt((before) => before + 1);
    });
  }, [hasNone]);

  async function handleChange(picked: string) {
    if (picked === timeframe) return;
    setShown({ timeframe: picked, isLoading: true });
    const setting = blockSettings().getBlockSetting(blockId);
    blockSettings().setBlockSetting(blockId, { ...setting, defaultBackTestTimeframe: picked });
    const backTest = await readAtOnce(userId, strategyId, picked);
    if (!backTest || latest.current.userId !== userId || latest.current.strategyId !== strategyId) return;
    setShown((now) => (now.timeframe === picked ? { ...now, backTest, isLoading: false } : now));
  }

  return { ...shown, handleChange };
}
