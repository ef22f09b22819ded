import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';

import { neverChanges } from '@/service/utils/neverChanges';
import { serverNow } from '@/service/utils/serverNow';

import type { BotMessageBlock } from '../blocks';
import { type MessageRound, type MessageRoundItem, resolveMessageRounds } from './messageRounds';
import { isValidTime, type TimeSpan } from './spans';
import { useToolPresentation } from './toolPresentation';

export const CAROUSEL_INTERVAL_MS = 1200;

const TICK_MS = 1000;
/** An older start comes from a clock that is wrong. */
const MAX_SERVER_ELAPSED_MS = 86_400_000;

/** Counts the time of one round while it runs, and keeps the last count. It never runs backwards. */
function createRoundClock() {
  let anchor: { baseMs: number; startedAt: number } | undefined;
  let lastSeconds: number | undefined;

  function elapsedMs(startTime?: number): number {
    const counted = anchor ? anchor.baseMs + performance.now() - anchor.startedAt : 0;
    const sinceStart = startTime === undefined ? 0 : serverNow() - startTime;
    return sinceStart < MAX_SERVER_ELAPSED_MS ? Math.max(counted, sinceStart) : counted;
  }
  const secondsOf = (ms: number) => Math.floor(ms / 1000);

  return {
    subscribe: (listener: () => void) => {
      const timer = setInterval(listener, TICK_MS);
      return () => clearInterval(timer);
    },
    read: (running: boolean, startTime?: number) => {
      if (running) return secondsOf(elapsedMs(startTime));
      return anchor ? secondsOf(elapsedMs()) : lastSeconds;
    },
    run: (startTime?: number) => {
      anchor = { baseMs: elapsedMs(startTime), startedAt: performance.now() };
    },
    stop: () => {
      if (anchor) lastSeconds = secondsOf(elapsedMs());
      anchor = undefined;
    },
  };
}

/** Whole seconds of a round: counted while it runs, then as the service has measured them. */
export function useRoundSeconds(running: boolean, thinkMs?: number | null, span?: TimeSpan | null): number | undefined {
  const [clock] = useState(createRoundClock);
  const startTime = isValidTime(span?.startTime) ? span.startTime : undefined;
  const endTime = isValidTime(span?.endTime) ? span.endTime : undefined;
  const counted = useSyncExternalStore(running ? clock.subscribe : neverChanges, () => clock.read(running, startTime));
  useEffect(() => (running ? clock.run(startTime) : clock.stop()), [clock, running, startTime]);
  if (running) return counted;
  if (startTime !== undefined && endTime !== undefined) return Math.floor(Math.max(0, endTime - startTime) / 1000);
  return isValidTime(thinkMs) ? Math.floor(thinkMs / 1000) : counted;
}

/** One of the texts, changing while the step is active. */
export function useCarouselText(texts: readonly string[] | undefined, active: boolean): string | undefined {
  const [index, setIndex] = useState(0);
  const count = texts?.length ?? 0;
  useEffect(() => {
    if (!active || count < 2) return undefined;
    const timer = setInterval(() => setIndex((current) => current + 1), CAROUSEL_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [active, count]);
  return active && count > 0 ? texts?.[index % count] : undefined;
}

const toolSignature = ({ sources, summary, metrics, ...tool }: MessageRound['tools'][number]) =>
  [
    tool.id,
    tool.title,
    tool.status,
    tool.startTime,
    tool.endTime,
    tool.activity,
    tool.category,
    metrics?.dataPoints,
    metrics?.news,
    summary?.length ?? 0,
    sources?.length ?? 0,
  ].join('~');

const itemSignature = (item: MessageRoundItem) =>
  item.kind === 'thinking' ? `t:${item.text.length}` : `g:${item.items.map(toolSignature).join(',')}`;

/** Tells rounds apart by everything that can be seen of them; of texts it takes the length. */
const signatureOf = (rounds: readonly MessageRound[]) =>
  rounds
    .map(({ id, isRunning, text, items }) =>
      [id, isRunning ? 1 : 0, text.length, items.map(itemSignature).join(';')].join('|'),
    )
    .join('//');

/** Hands back the earlier list while the new one looks the same. */
function createRoundsKeeper() {
  let kept: { signature: string; rounds: MessageRound[] } | undefined;
  return (rounds: MessageRound[]) => {
    const signature = signatureOf(rounds);
    if (kept?.signature !== signature) kept = { signature, rounds };
    return kept.rounds;
  };
}

const resolveForRevision = (block: BotMessageBlock, streaming: boolean, _revision: number) =>
  resolveMessageRounds(block, streaming);

/** The rounds of a message, worked out again only when something about them has changed. */
export function useStableRounds(block: BotMessageBlock, streaming: boolean): MessageRound[] {
  const { revision } = useToolPresentation();
  const [keep] = useState(createRoundsKeeper);
  return useMemo(() => keep(resolveForRevision(block, streaming, revision)), [keep, block, streaming, revision]);
}
