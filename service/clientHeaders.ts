import { hmac } from '@noble/hashes/hmac.js';
import { md5 } from '@noble/hashes/legacy.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { fromByteArray } from 'base64-js';

import { embeddedConfig, optionalModule } from './optionalModule';

export type RequestLanguage = 'en' | 'zh-cn' | 'zh-tw' | 'es' | 'ko';

export interface HttpClientInfo {
  appId: string;
  appVersion: string;
  deviceId: string;
  osVersion: string;
  platformType: string;
  region: string;
  language: RequestLanguage;
  token?: string;
  userId?: string;
}

export type SignedClientHeaders = Record<string, string>;

/** What the service takes for granted about a client that says nothing. */
export const API_INIT_STATE: Readonly<HttpClientInfo> = {
  appId: '2',
  appVersion: '1.0.0',
  deviceId: 'h5-node-server',
  osVersion: 'linux',
  platformType: '3',
  region: 'CN',
  language: 'en',
};

export const COMMON_RESPONSE_CODES = {
  SUCCESS: 200,
  UNAUTHORIZED: 401,
  FORBIDDEN: 403,
  NOT_FOUND: 404,
  SERVER_ERROR: 500,
} as const;

export const API_ERROR_CODES = { 1000003: 1000003, 1030000: 1030000, 1039999: 1039999 } as const;
export const VELTA_APP_VERSION = '0.7.2';

/** Value of the request header "platform". */
export const platformHeader = () => 'Android';

const application = optionalModule(() => require('expo-application') as typeof import('expo-application'));
const platform = optionalModule(() => (require('react-native') as typeof import('react-native')).Platform);

export const getNativeAppVersion = (): string => getInstalledAppVersion() ?? (embeddedConfig()?.version || '1.0.0');

/** Null where there is no installed package, as in the browser. */
export const getInstalledAppVersion = () => application()?.nativeApplicationVersion || null;

export const getNativePlatformType = () => '2';

/** Fields that the caller leaves out keep the app's own values. */
export function buildHttpClientInfo(fields: Partial<HttpClientInfo> = {}): HttpClientInfo {
  return {
    ...API_INIT_STATE,
    appId: '2',
    appVersion: getNativeAppVersion(),
    platformType: getNativePlatformType(),
    osVersion: String(platform()?.Version ?? API_INIT_STATE.osVersion),
    ...fields,
  };
}

export const isFormData = (body: unknown): body is FormData =>
  typeof FormData !== 'undefined' && body instanceof FormData;

function bodyDigest(body: unknown): string {
  if (!body || isFormData(body)) return '';
  if (body instanceof ArrayBuffer) return bytesToHex(md5(new Uint8Array(body)));
  if (body instanceof Uint8Array) return bytesToHex(md5(body));
  return bytesToHex(md5(utf8ToBytes(typeof body === 'string' ? body : JSON.stringify(body))));
}

/**
 * The client's identity, signed with the person's token over the address exactly as it is requested.
 * The service checks the parts of the signature in this order.
 */
export function generateHeaders(
  url: string,
  method: string,
  info?: HttpClientInfo | null,
  body?: unknown,
): SignedClientHeaders {
  if (!info) return {};
  const { appId, appVersion, deviceId, platformType, osVersion, region, token = '', userId = '' } = info;
  const language = info.language || 'en';
  const identity = [appId, appVersion, deviceId, language, osVersion, platformType, region];
  const signed = [method.toUpperCase(), url, token, userId, ...identity, bodyDigest(body)].join('');
  return {
    appId,
    appVersion,
    deviceId,
    platformType,
    osVersion,
    language,
    ...(region ? { region } : {}),
    ...(token && userId ? { Authorization: `Bearer ${token}` } : {}),
    Signature: fromByteArray(hmac(sha512, utf8ToBytes(token), utf8ToBytes(signed))),
  };
}

const REQUEST_LANGUAGES: readonly string[] = ['zh-cn', 'zh-tw', 'en', 'es', 'ko'] satisfies RequestLanguage[];

/** The service's name for the language of an app locale or of a device's language tag. */
export function transferReqLanguage(tag?: string | null): RequestLanguage {
  const normalized = (tag ?? '').trim().replace(/_/g, '-').toLowerCase();
  if (REQUEST_LANGUAGES.includes(normalized)) return normalized as RequestLanguage;
  if (!normalized.startsWith('zh')) return 'en';
  return /hant|-tw|-hk|-mo|-cht$/.test(normalized) ? 'zh-tw' : 'zh-cn';
}

const LONG_NUMBER = /\d{16}/;
const TEXT_OR_NUMBER = /"[^"\\]*(?:\\.[^"\\]*)*"|-?\d[\d.eE+-]*/g;

/** Parses a reply. Whole numbers that a number cannot hold exactly, such as long ids, arrive as texts. */
export function jsonResTransfer(text: string): unknown {
  const value: unknown = JSON.parse(text);
  if (!LONG_NUMBER.test(text)) return value;
  return JSON.parse(
    text.replace(TEXT_OR_NUMBER, (token) =>
      /^-?\d+$/.test(token) && !Number.isSafeInteger(Number(token)) ? `"${token}"` : token,
    ),
  );
}
