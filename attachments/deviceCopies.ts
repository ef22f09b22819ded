import { deviceFiles } from '@/platform/deviceFiles';
import { clearRemoteImageCache } from '@/shell/ui-kit/remoteImages';

import type { AttachmentSource, PickedFile } from './draftStore';
import { kindOfError, uploadError } from './uploadErrors';

/**
 * Where a person's documents and pictures lie in the cache: what was picked, photographed, converted or cropped, what
 * React Native keeps of pictures and replies, and the app's own files.
 */
const COPIES =
  /\/(?:DocumentPicker|ImagePicker|ImageManipulator|image_cache|http-cache)(?:\/|$)|\/(?:attach-preview|velta-oss)-/;

/** For a sign-out, which does not wait for the pictures. What the next person picks stays. */
export function removeCopies() {
  void clearRemoteImageCache();
  try {
    deviceFiles.removeCached(COPIES);
  } catch (error) {
    console.warn('[attachments] copies are left after the sign-out', kindOfError(error));
  }
}

/** The files that the phone has made for a person. Those of somebody who has left meanwhile go, and there are none. */
export async function keepCopies<Copy extends { uri: string }>(
  copies: readonly Copy[] | null | undefined,
  isStillHere: () => boolean,
): Promise<readonly Copy[]> {
  if (!copies || isStillHere()) return copies ?? [];
  const cache = deviceFiles.cacheDirectory();
  // A picker may also name the original, which is not the app's to remove.
  const own = copies.filter(({ uri }) => cache && uri.startsWith(cache));
  await Promise.all(own.map(({ uri }) => deviceFiles.remove(uri)));
  return [];
}

/** A picked document stays where it is, maybe in a cloud drive, until its upload copies it. */
export const isYetToCopy = (source: PickedFile): source is AttachmentSource =>
  'uri' in source && source.uri.startsWith('content:');

/** Gives the address of a copy in the cache. Of one that fails nothing is left. */
export async function copyToCache(file: string, ending = ''): Promise<string> {
  const directory = deviceFiles.cacheDirectory();
  if (!directory) throw uploadError('无法访问本地缓存目录');
  const copy = `${directory}velta-oss-${Date.now()}-${Math.random().toString(36).slice(2, 10)}${ending}`;
  try {
    await deviceFiles.copy(file, copy);
    if ((await deviceFiles.sizeOf(copy)) === undefined) throw uploadError('无法读取本地文件');
    return copy;
  } catch (error) {
    await deviceFiles.remove(copy).catch(() => {});
    throw error;
  }
}

/** Runs the work on a copy in the cache, which is gone afterwards however the work ends. */
export async function withStagedCopy<Result>(file: string, work: (copy: string) => Promise<Result>): Promise<Result> {
  const copy = await copyToCache(file);
  try {
    return await work(copy);
  } finally {
    await deviceFiles.remove(copy).catch(() => {});
  }
}
