import type { AppLocale } from '@/i18n/appLocale';

/** The reply of the product's service. `code` 200 is success; other codes are business codes. */
export interface ApiEnvelope<T = unknown> {
  code: number | string;
  data: T;
  message?: string;
  errorCode?: string;
  _meta?: { next_cursor?: string | null } & Record<string, unknown>;
}

export type HttpMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
export type ErrorCode = number | string;

export interface ApiCall {
  method: HttpMethod;
  /** Complete, base address included. */
  url: string;
  params?: Record<string, unknown>;
  data?: unknown;
  headers?: Record<string, string>;
  /** Codes that the caller handles itself; replaces the client's own list. */
  expectedErrorCodes?: ErrorCode[];
  /** Language of this one call, in place of the app's. */
  locale?: AppLocale;
}

/** What a service-area client gives with each of its calls. */
export interface ApiRequestOptions {
  skipErrorToast?: boolean;
  expectedErrorCodes?: ErrorCode[];
  /** A 401 reply to this client never signs the person out. */
  skipUnauthorizedHandler?: boolean;
  /** A 401 reply is rejected at once, without a replay. */
  skipAuthRecovery?: boolean;
  debugCurl?: boolean;
}

/** The network's error, the parsed error body, or the raw error text. */
export type HttpRejection = unknown;

/** Resolves with the parsed reply body, as a rule an `ApiEnvelope`; rejects with an `HttpRejection`. */
export type ApiRequest = <T = ApiEnvelope>(call: ApiCall) => Promise<T>;

export interface SettingEntry {
  key: string;
  value: string;
}

export type ChatVeltaMode = 'pro' | 'normal';
