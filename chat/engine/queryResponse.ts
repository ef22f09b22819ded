/** How the answer to one question ended, as analytics hears it. */
export interface QueryResponseReport {
  conversation_id: string;
  status: 'success' | 'fail' | 'partial';
  response_length: number;
  /** For "fail" only. */
  fail_reason?: string;
}

type QueryResponseTracker = (report: QueryResponseReport) => void;

let tracker: QueryResponseTracker | null = null;

export function setQueryResponseTracker(next: QueryResponseTracker | null | undefined) {
  tracker = next ?? null;
}

/** Reporting never disturbs the chat. */
export function notifyQueryResponse(report: QueryResponseReport) {
  try {
    tracker?.(report);
  } catch {
    // The answer matters, its statistics do not.
  }
}
