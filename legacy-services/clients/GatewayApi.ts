import { BaseApi } from '@/service/api/BaseApi';
import type { ApiCall, ApiEnvelope, HttpMethod } from '@/service/requestTypes';

export type Id = string | number;
/** A value whose set the service knows; it stands in an address in its text form. */
export type Value = string | number | boolean;
export type Cursor = Id | null | undefined;

/** The method of an endpoint and the way to its address, for callers that make the request themselves. */
export interface ApiPathDescriptor<Arguments extends unknown[] = never[]> {
  method: HttpMethod;
  getPath: (...values: Arguments) => string;
}

export function endpoint<Arguments extends unknown[]>(
  client: { baseUrl: string },
  method: HttpMethod,
  path: (...values: Arguments) => string,
): ApiPathDescriptor<Arguments> {
  return { method, getPath: (...values) => client.baseUrl + path(...values) };
}

/** The last member of a paged query; the first page has none. */
export const andCursor = (cursor: Cursor) => (cursor ? `&cursor=${cursor}` : '');

/** What `read` makes of a reply with code 200. Every other outcome is logged and gives the fallback. */
export async function guarded<Result, Fallback>(
  failureText: string,
  call: () => Promise<ApiEnvelope>,
  read: (reply: ApiEnvelope) => Result,
  fallback: Fallback,
): Promise<Result | Fallback> {
  try {
    const reply = await call();
    if (reply.code === 200) return read(reply);
    console.error(failureText, reply.message);
  } catch (error) {
    console.error(failureText, error);
  }
  return fallback;
}

export const dataOr = <Fallback>(fallback: Fallback, failureText: string, call: () => Promise<ApiEnvelope>) =>
  guarded(failureText, call, ({ data }) => data, fallback);

export const envelopeOrNull = (failureText: string, call: () => Promise<ApiEnvelope>) =>
  guarded(failureText, call, (reply) => reply, null);

type Extras = Pick<ApiCall, 'data' | 'headers' | 'params'>;

/** A client of one area of the gateway, whose operations name paths under its base address. */
export class GatewayApi extends BaseApi {
  protected call(method: HttpMethod, path: string, extras?: Extras) {
    return this.request({ method, url: this.baseUrl + path, ...extras });
  }

  protected get(path: string, extras?: Extras) {
    return this.call('GET', path, extras);
  }

  protected post(path: string, data: unknown, extras?: Extras) {
    return this.call('POST', path, { data, ...extras });
  }

  /** The call carries the person's token, so an address that the caller hands in must be one of this client's. */
  protected async getPage(url: string) {
    if (!url.startsWith(`${this.baseUrl}/`)) throw new Error('not an address of this service');
    return this.request({ method: 'GET', url });
  }
}
