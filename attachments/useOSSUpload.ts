import { useMemo, useState } from 'react';

import { deviceFiles } from '@/platform/deviceFiles';
import { localAddress } from '@/platform/localAddress';
import { randomUuid } from '@/platform/random';
import { abortAfter } from '@/service/utils/abortAfter';

import {
  buildOssCdnUrl,
  buildOssSignedPutUrl,
  buildSimpleOssObjectKey,
  lastDottedPart,
  type OssToken,
  resolveOssMimeExtension,
} from './objectStorage';
import { createTokenSource, describeRefusal, destinationOf } from './storageAccess';

interface OssUploadFile {
  uri: string;
  type?: string;
  /** The object's name; a random one when there is none. */
  name?: string;
}

export interface OssUploadResult {
  /** Where readers fetch the object. */
  url: string;
  objectPath: string;
}

/** The phone's own client would wait for ever on a connection that has stalled. */
const UPLOAD_LIMIT_MS = 180_000;

const TYPE_OF_ENDING = new Map([
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['gif', 'image/gif'],
  ['webp', 'image/webp'],
  ['heic', 'image/heic'],
  ['heif', 'image/heif'],
]);

const contentTypeOf = ({ uri, type }: OssUploadFile) =>
  type?.includes('/') ? type : (TYPE_OF_ENDING.get(lastDottedPart(uri)) ?? (type || 'image/jpeg'));

// Plain bytes: on the phone a Blob would replace the signed content type by its own.
const putBytes = (address: string, mimeType: string, body: Uint8Array<ArrayBuffer>) =>
  abortAfter(UPLOAD_LIMIT_MS, async (signal) => {
    const headers = { 'Content-Type': mimeType };
    const reply = await fetch(localAddress(address), { method: 'PUT', headers, body, signal });
    if (reply.status >= 200 && reply.status < 300) return;
    throw new Error(`上传失败: ${describeRefusal(reply.status, await reply.text())}`);
  });

async function uploadFile(token: OssToken, mappingKey: string, file: OssUploadFile, isWanted?: () => boolean) {
  const mapping = destinationOf(token, mappingKey);
  const bytes = await deviceFiles.readBytes(file.uri).catch((cause: unknown) => {
    throw new Error('读取本地文件失败', { cause });
  });
  if (isWanted && !isWanted()) throw new Error('上传已取消');
  const mimeType = contentTypeOf(file);
  const name = file.name || `${randomUuid()}.${resolveOssMimeExtension(mimeType)}`;
  const objectKey = buildSimpleOssObjectKey(mapping.folder, name);
  await putBytes(buildOssSignedPutUrl({ token, mapping, objectKey, mimeType }), mimeType, bytes);
  return { url: buildOssCdnUrl(mapping, objectKey), objectPath: objectKey };
}

/** Stores single files under one destination of the storage token, which is kept while the screen is mounted. */
export function useOSSUpload(mappingKey: string) {
  const [getToken] = useState(createTokenSource);
  return useMemo(
    () => ({
      /** `isWanted` is asked once more just before the bytes leave the device. */
      upload: async (file: OssUploadFile, isWanted?: () => boolean): Promise<OssUploadResult> =>
        uploadFile(await getToken(), mappingKey, file, isWanted),
    }),
    [getToken, mappingKey],
  );
}
