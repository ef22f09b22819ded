/** A record goes out as JSON, a text or bytes as they are. */
export interface Reply {
  status?: number;
  headers?: Record<string, string>;
  body?: unknown;
}

/** The product's envelope. `more` stands beside `data`. */
export const data = (value: unknown, more: Record<string, unknown> = {}): Reply => ({
  body: { code: 200, data: value, message: 'success', ...more },
});

export const done = (): Reply => ({ body: { code: 200, message: 'success' } });

/** A business code inside a reply with status 200. */
export const refusal = (code: number, message: string): Reply => ({ body: { code, message } });

export const failure = (status: number, message: string, code: number | string = status): Reply => ({
  status,
  body: { code, message },
});

export const page = (html: string): Reply => ({ headers: { 'content-type': 'text/html; charset=utf-8' }, body: html });

/** Thrown anywhere on the way to an answer, it becomes the answer. */
export class Refused extends Error {
  constructor(readonly reply: Reply) {
    super('refused');
  }
}
