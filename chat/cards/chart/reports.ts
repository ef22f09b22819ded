import { pause } from '@/service/utils/pause';
import { isRecord, replyCode } from '@/service/utils/unknownValues';

/** A report that the service keeps and, optionally, one chart in it. */
export interface ChartRef {
  reportId: string;
  chartId?: string;
}

export interface ChartReport {
  /** "financial_report" or "custom_chart"; any other kind shows no chart. */
  artifactType?: unknown;
  /** Its form depends on the kind, and is checked when the charts are built. */
  view: unknown;
}

/** Resolves with the service's envelope; a rejection may carry a `status` or a `code`. */
export type ChartReportLoader = (reportId: string, chatId?: string) => Promise<unknown>;

export class ChartReportUnavailable extends Error {
  constructor(readonly retryable: boolean) {
    super('chart report unavailable');
  }
}

const CHART_REF = /^([rc]_[0-9a-f]{24})(?:#([a-z0-9][a-z0-9-]{0,39}))?$/;

export function parseChartRef(text: string): ChartRef | null {
  const [, reportId, chartId] = CHART_REF.exec(text.trim()) ?? [];
  if (!reportId) return null;
  return chartId ? { reportId, chartId } : { reportId };
}

export function parseChartCardParams(params: string): ChartRef[] {
  return params.split(',').flatMap((piece) => parseChartRef(piece) ?? []);
}

const RETRY_DELAYS_MS = [1000, 2000, 4000];
const KEPT_REPORTS = 50;

let loader: ChartReportLoader | undefined;
const loads = new Map<string, Promise<ChartReport>>();
/** In the order in which they arrived. */
const loadedReports = new Map<string, ChartReport>();

export function setChartReportLoader(next: ChartReportLoader) {
  loader = next;
}

/** An answer can name a report before the service has finished it. */
const meansNotYet = (code: unknown) => replyCode(code) === 404 || replyCode(code) === 503;

const isReport = (data: unknown): data is ChartReport => isRecord(data) && Boolean(data.view);

async function attempt(reportId: string, chatId?: string): Promise<ChartReport | ChartReportUnavailable> {
  try {
    const reply = await loader?.(reportId, chatId);
    const { code, data } = isRecord(reply) ? reply : {};
    if ((replyCode(code) ?? 200) !== 200) return new ChartReportUnavailable(meansNotYet(code));
    return isReport(data) ? data : new ChartReportUnavailable(false);
  } catch (error) {
    return new ChartReportUnavailable(isRecord(error) && meansNotYet(error.status ?? error.code));
  }
}

async function attemptUntilReady(reportId: string, chatId?: string): Promise<ChartReport> {
  for (let retries = 0; ; retries++) {
    const outcome = await attempt(reportId, chatId);
    if (!(outcome instanceof ChartReportUnavailable)) return outcome;
    const delayMs = RETRY_DELAYS_MS[retries];
    if (!outcome.retryable || delayMs === undefined) throw outcome;
    await pause(delayMs);
  }
}

function keep(reportId: string, report: ChartReport) {
  loadedReports.set(reportId, report);
  const [earliest] = loadedReports.keys();
  if (loadedReports.size > KEPT_REPORTS && earliest) {
    loadedReports.delete(earliest);
    loads.delete(earliest);
  }
}

/** All who ask for one report share one promise. A failure is not kept, so the next call asks again. */
export function loadChartReport(reportId: string, chatId?: string): Promise<ChartReport> {
  const shared = loads.get(reportId);
  if (shared) return shared;
  const load = attemptUntilReady(reportId, chatId);
  loads.set(reportId, load);
  load.then(
    (report) => keep(reportId, report),
    () => loads.delete(reportId),
  );
  return load;
}

/** A report that has arrived before; sends no request. */
export const peekChartReport = (reportId: string): ChartReport | undefined => loadedReports.get(reportId);
