interface DailyContentRun {
  text: string;
  tone: 'plain' | 'metric';
}

/** The shortest text between two pairs of asterisks, within one line. */
const METRIC_MARK = /\*\*(.+?)\*\*/g;

export function parseDailyCardContent(text?: string | null): DailyContentRun[] {
  // Splitting puts what the marks hold at the odd places.
  return (text ?? '')
    .split(METRIC_MARK)
    .map((piece, at): DailyContentRun => ({ text: piece, tone: at % 2 ? 'metric' : 'plain' }))
    .filter((run) => run.text);
}

export const stripDailyCardMarkdown = (text?: string | null) => (text ?? '').replace(METRIC_MARK, '$1');
