import type { IncomingHttpHeaders } from 'node:http';

/** One call or socket that the service received, as `GET /_local/requests` shows it. */
export interface RecordedCall {
  /** "WS" for a socket. */
  method: string;
  path: string;
  query: Record<string, string | string[]>;
  headers: IncomingHttpHeaders;
  /** Parsed where it is JSON. */
  body: unknown;
  time: number;
  /** What came through a socket: JSON parsed, binary messages as their length. */
  messages?: unknown[];
  /** The code with which a socket was closed; missing while it is open. */
  closeCode?: number;
}

export function parsedText(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

export function queryRecord(query: URLSearchParams): RecordedCall['query'] {
  return Object.fromEntries(
    [...new Set(query.keys())].map((key) => {
      const values = query.getAll(key);
      return [key, values.length > 1 ? values : (values[0] ?? '')];
    }),
  );
}
