import { patientFetch } from '@/service/utils/patientFetch';
import { isRecord, parseJson } from '@/service/utils/unknownValues';

/** The content service has answered with a status outside 200 to 299. */
export class CmsApiError extends Error {
  override readonly name = 'CmsApiError';

  constructor(
    message: string,
    readonly status: number,
    /** The parsed JSON, the text when it is no JSON, nothing when it was empty. */
    readonly body?: unknown,
  ) {
    super(message);
  }
}

export type CmsFetch = (url: string, init: RequestInit) => Promise<Pick<Response, 'status' | 'statusText' | 'text'>>;
export type CmsRequest = (path: string, init?: RequestInit) => Promise<unknown>;

export interface CmsClientOptions {
  baseUrl: string | undefined;
  token: string | undefined;
  fetch?: CmsFetch;
}

/** A plain copy of headers, in whichever form they come. */
export function mergeHeaders(headers?: HeadersInit): Record<string, string> {
  if (!headers) return {};
  if (Array.isArray(headers)) return Object.fromEntries(headers);
  if (typeof headers.forEach !== 'function') return { ...(headers as Record<string, string>) };
  const copy: Record<string, string> = {};
  headers.forEach((value, name) => (copy[name] = value));
  return copy;
}

export const hasHeader = (headers: Record<string, string>, name: string) =>
  Object.keys(headers).some((key) => key.toLowerCase() === name.toLowerCase());

function readBody(text: string): unknown {
  if (!text) return undefined;
  const json = parseJson(text);
  return json === undefined ? text : json;
}

function failureText(status: number, statusText: string, body: unknown): string {
  const told = isRecord(body) && isRecord(body.error) ? body.error.message : body;
  return (typeof told === 'string' && told) || statusText || `CMS request failed (${status})`;
}

/** Talks to the content service past the product's request client: no signature, no toast, no sign-in recovery. */
export function createCmsRequest({ baseUrl, token, fetch: send }: CmsClientOptions): CmsRequest {
  const base = baseUrl?.replace(/\/+$/, '');
  if (!base) throw new Error('@purnex/cms: baseUrl is required');
  if (!token) throw new Error('@purnex/cms: token is required');

  return async (path, init = {}) => {
    const headers = mergeHeaders(init.headers);
    if (!hasHeader(headers, 'Authorization')) headers.Authorization = `Bearer ${token}`;
    if (init.body && !hasHeader(headers, 'Content-Type')) headers['Content-Type'] = 'application/json';

    const reply = await (send ?? patientFetch)(base + path, { ...init, headers });
    const body = readBody(await reply.text());
    if (reply.status >= 200 && reply.status < 300) return body;
    throw new CmsApiError(failureText(reply.status, reply.statusText, body), reply.status, body);
  };
}
