/*
 * Serves files from one folder, with the app's `index.html` as fallback and single byte ranges for
 * media. `sendFile` settles path, size and range before it writes the headers, so false means that
 * the response is untouched and the caller can still answer in another way.
 */
import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import path from 'node:path';

const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.mp4': 'video/mp4',
  '.otf': 'font/otf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

async function sizeOf(file: string): Promise<number | undefined> {
  // A failed lookup and a folder both count as no file. An empty file has size 0, which is why
  // callers compare with undefined.
  const found = await stat(file).catch(() => undefined);
  return found?.isFile() ? found.size : undefined;
}

/** The part of a file that a video asks for. */
function askedRange(header: string | undefined, size: number) {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (!from && !to) return undefined;
  // Both ends are inclusive. Of 1000 bytes, `bytes=-200` gives 800 to 999 and `bytes=900-` gives
  // 900 to 999; a start past the end yields no range, and the whole file is sent.
  const start = from ? Number(from) : Math.max(0, size - Number(to));
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
  return start <= end ? { start, end } : undefined;
}

/** Sends the built file for this path, or the app's page when a page is wanted. False when there is neither. */
export async function sendFile(folder: string, request: IncomingMessage, response: ServerResponse, pathname: string) {
  if (request.method !== 'GET' && request.method !== 'HEAD') return false;
  const root = path.resolve(folder);
  let name: string;
  try {
    name = path.join(root, decodeURIComponent(pathname));
  } catch {
    return false;
  }
  // The separator keeps out siblings that merely begin alike, such as `/srv/app-old` beside
  // `/srv/app`.
  if (name !== root && !name.startsWith(root + path.sep)) return false;

  let size = await sizeOf(name);
  // Page addresses that exist only inside the app get `index.html`, while a missing script or
  // image, asked for without `text/html`, stays missing.
  if (size === undefined && (pathname === '/' || request.headers.accept?.includes('text/html'))) {
    name = path.join(root, 'index.html');
    size = await sizeOf(name);
  }
  if (size === undefined) return false;

  const range = askedRange(request.headers.range, size);
  response.writeHead(range ? 206 : 200, {
    'content-type': TYPES[path.extname(name).toLowerCase()] ?? 'application/octet-stream',
    'content-length': range ? range.end - range.start + 1 : size,
    'accept-ranges': 'bytes',
    // A build may be replaced while the service runs.
    'cache-control': 'no-cache',
    ...(range && { 'content-range': `bytes ${range.start}-${range.end}/${size}` }),
  });
  if (request.method === 'HEAD') response.end();
  else
    createReadStream(name, range)
      .on('error', () => response.destroy())
      .pipe(response);
  return true;
}
