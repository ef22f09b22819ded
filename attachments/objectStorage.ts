import { hmac } from '@noble/hashes/hmac.js';
import { sha1 } from '@noble/hashes/legacy.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { fromByteArray } from 'base64-js';

import { randomUuid } from '@/platform/random';
import { withQuery } from '@/service/api/queries';
import { StorageApi } from '@/service/api/StorageApi';
import { getAppEnv } from '@/service/appEnv';
import { createApiRequest } from '@/service/request';
import { serverNow } from '@/service/utils/serverNow';
import { isRecord, trimmedText } from '@/service/utils/unknownValues';

/** A place that a storage token may write to. */
export interface OssMapping {
  bucket: string;
  /** A host, with or without a scheme. */
  endpoint: string;
  folder: string;
  /** The hosts from which stored objects are read. */
  cdn: { Global: string };
}

/** A short-lived credential. Its secret stays in memory: it is never sent, shown or logged. */
export interface OssToken {
  accessKeyId: string;
  accessKeySecret: string;
  securityToken: string;
  /** Its deadline, in milliseconds since the epoch. */
  ddl: number;
  mappings: Partial<Record<string, OssMapping>>;
}

export const VELTA_ATTACHMENT_OSS_MAPPING_KEY = 'veltaAttachment';

/** An upload tells of its own failure, so this client shows no toast. */
export const storageApi = new StorageApi(getAppEnv(), createApiRequest({ skipErrorToast: true }), true);

function readOssMapping(value: unknown): OssMapping | undefined {
  if (!isRecord(value)) return undefined;
  return {
    bucket: trimmedText(value.bucket),
    endpoint: trimmedText(value.endpoint),
    folder: trimmedText(value.folder),
    cdn: { Global: isRecord(value.cdn) ? trimmedText(value.cdn.Global) : '' },
  };
}

/** The token in the `data` of a reply. */
export function readOssToken(data: unknown): OssToken | undefined {
  if (!isRecord(data)) return undefined;
  const mappings = Object.entries(isRecord(data.mappings) ? data.mappings : {});
  return {
    accessKeyId: trimmedText(data.accessKeyId),
    accessKeySecret: trimmedText(data.accessKeySecret),
    securityToken: trimmedText(data.securityToken),
    ddl: Number(data.ddl) || 0,
    mappings: Object.fromEntries(mappings.map(([key, mapping]) => [key, readOssMapping(mapping)])),
  };
}

interface SignedPut {
  token: OssToken;
  mapping: OssMapping;
  objectKey: string;
  mimeType: string;
  expiresInSec?: number;
}

/** The PUT to this address must carry exactly `mimeType` as its Content-Type, and no Content-MD5. */
export function buildOssSignedPutUrl({ token, mapping, objectKey, mimeType, expiresInSec = 3600 }: SignedPut): string {
  const expires = Math.floor(serverNow() / 1000) + expiresInSec;
  // Signed as it is; only the query below is encoded.
  const resource = `/${mapping.bucket}/${objectKey}?security-token=${token.securityToken}`;
  const signedText = ['PUT', '', mimeType, expires, resource].join('\n');
  const endpoint = mapping.endpoint.replace(/^https?:\/\//, '');
  // A phone resolves no names under localhost, where the local service answers.
  const host = /^localhost(:|$)/.test(endpoint) ? endpoint : `${mapping.bucket}.${endpoint}`;
  return withQuery(`https://${host}/${objectKey}`, {
    OSSAccessKeyId: token.accessKeyId,
    Expires: expires,
    Signature: fromByteArray(hmac(sha1, utf8ToBytes(token.accessKeySecret), utf8ToBytes(signedText))),
    'security-token': token.securityToken,
  });
}

const EXTENSION_OF_TYPE = new Map([
  ['image/jpeg', 'jpg'],
  ['image/jpg', 'jpg'],
  ['image/png', 'png'],
  ['image/gif', 'gif'],
  ['image/webp', 'webp'],
  ['application/pdf', 'pdf'],
  ['text/plain', 'txt'],
  ['text/markdown', 'md'],
  ['text/x-markdown', 'md'],
]);
const KNOWN_EXTENSIONS = new Set(EXTENSION_OF_TYPE.values());
const SHORT_EXTENSIONS = new Map([
  ['jpeg', 'jpg'],
  ['markdown', 'md'],
]);

/** What follows the last dot, in lower case; without a dot, everything. */
export const lastDottedPart = (name: string) => name.slice(name.lastIndexOf('.') + 1).toLowerCase();

export function resolveOssMimeExtension(mimeType?: string | null, fileName?: string | null): string {
  const ending = lastDottedPart(fileName ?? '');
  const ofName = SHORT_EXTENSIONS.get(ending) ?? ending;
  const type = mimeType?.toLowerCase() ?? '';
  // Pickers report markdown as plain text.
  if (ofName === 'md' && type === 'text/plain') return 'md';
  return EXTENSION_OF_TYPE.get(type) ?? (KNOWN_EXTENSIONS.has(ofName) ? ofName : 'bin');
}

const withoutEndSlashes = (folder: string) => folder.replace(/^\/+|\/+$/g, '');

export const buildSimpleOssObjectKey = (folder: string, name: string) => `${withoutEndSlashes(folder)}/${name}`;

interface AttachmentKeyParts {
  folder: string;
  userId: string | number | null | undefined;
  mimeType?: string;
  fileNameHint?: string;
}

/** A fresh key under the user's own folder. */
export function buildVeltaAttachmentObjectKey({ folder, userId, mimeType, fileNameHint }: AttachmentKeyParts): string {
  const user = String(userId ?? '')
    .trim()
    .replace(/[/\\]/g, '');
  if (!withoutEndSlashes(folder) || !user) throw new Error('OSS objectKey 缺少 folder 或 userId');
  return buildSimpleOssObjectKey(folder, `${user}/${randomUuid()}.${resolveOssMimeExtension(mimeType, fileNameHint)}`);
}

export const buildOssCdnUrl = (mapping: OssMapping, objectKey: string) => `https://${mapping.cdn.Global}/${objectKey}`;

export const normalizeOssEtag = (etag?: string | null) => etag?.trim().replace(/^"+|"+$/g, '') || undefined;
