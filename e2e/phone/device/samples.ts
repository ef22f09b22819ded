import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';

import type { Device } from './Device';

export const CACHE = 'file:///data/user/0/app.velta.mobile/cache/';

/** How long the person looks through the album or the files. */
export const PICKING_MS = 100;

/** The one picture in the phone's album. */
export const PICTURE = readFileSync('src/assets/chat-welcome-logo.png');
export const PICTURE_SIZE = { width: PICTURE.readUInt32BE(16), height: PICTURE.readUInt32BE(20) };

/** Puts a new file into a library's folder of the app's cache and gives its address. */
export function cacheFile({ files }: Device, folder: string, ending: string, content: Buffer) {
  const uri = `${CACHE}${folder}/${randomUUID()}.${ending}`;
  files.set(uri, content);
  return uri;
}
