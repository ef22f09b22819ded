import { useEffect, useMemo, useState } from 'react';

import type { Translate } from '../context';
import { type ChartCardItem, resolveChartItems } from './chartItems';
import type { ChartItemOptions } from './chartOption';
import { type ChartReport, loadChartReport, parseChartCardParams, peekChartReport } from './reports';

export type ChartItemsState =
  | { status: 'loading' }
  | { status: 'ready'; items: ChartCardItem[] }
  | { status: 'empty' }
  | { status: 'error'; retry: () => void };

type Reports = Map<string, ChartReport>;

/** The reading of one set of reports. Those shown before stay until it has brought new ones. */
interface Reading {
  ids: string[];
  chatId: string | undefined;
  phase: 'running' | 'done' | 'failed';
  reports?: Reports;
}

const reportsOf = (ids: string[], found: (ChartReport | undefined)[]): Reports =>
  new Map(ids.flatMap((id, index) => (found[index] ? [[id, found[index]]] : [])));

function beginReading(ids: string[], chatId: string | undefined, shown?: Reports): Reading {
  const cached = reportsOf(ids, ids.map(peekChartReport));
  if (cached.size < ids.length) return { ids, chatId, phase: 'running', reports: shown };
  const isUnchanged = shown?.size === cached.size && ids.every((id) => shown.get(id) === cached.get(id));
  return { ids, chatId, phase: 'done', reports: isUnchanged ? shown : cached };
}

/** Fails only when no report at all has arrived. */
async function finishReading(reading: Reading): Promise<Reading> {
  const loads = reading.ids.map((id) => loadChartReport(id, reading.chatId).catch(() => undefined));
  const reports = reportsOf(reading.ids, await Promise.all(loads));
  return reports.size > 0 ? { ...reading, phase: 'done', reports } : { ...reading, phase: 'failed' };
}

export function useChartCardItems(
  params: string,
  chatId: string | undefined,
  t: Translate,
  { native }: ChartItemOptions = {},
): ChartItemsState {
  const refs = useMemo(() => parseChartCardParams(params), [params]);
  const ids = useMemo(() => [...new Set(refs.map(({ reportId }) => reportId))], [refs]);
  const [reading, setReading] = useState(() => beginReading(ids, chatId));
  const { reports, phase } = reading;
  const readAgain = () => setReading(beginReading(ids, chatId, reports));
  if (reading.ids !== ids || reading.chatId !== chatId) readAgain();

  useEffect(() => {
    if (reading.phase !== 'running') return;
    let isCurrent = true;
    void finishReading(reading).then((outcome) => isCurrent && setReading(outcome));
    return () => {
      isCurrent = false;
    };
  }, [reading]);

  const items = useMemo(() => reports && resolveChartItems(refs, reports, t, { native }), [refs, reports, t, native]);

  if (phase === 'failed') return { status: 'error', retry: readAgain };
  if (!items) return { status: 'loading' };
  return items.length > 0 ? { status: 'ready', items } : { status: 'empty' };
}
