import { isListedHost } from '@/service/listedHosts';

const PROCESS_PARAMETER = 'x-oss-process';
const RETRY_PARAMETER = '_cr';
const SHORTEST_BLURHASH = 6;

/** Makes a small, blurred copy of a stored picture. */
export const OSS_LQIP_PROCESS = 'image/resize,w_40/quality,q_40/blur,r_20,s_10/format,webp';

/** A signature covers the whole address: one that carries it is never changed. */
const SIGNING_KEYS =
  /(?:^|[?&])(?:Signature|OSSAccessKeyId|Expires|X-Amz-Signature|X-Amz-Credential|security-token|x-oss-(?:signature|credential|date|expires))=/i;

type ImagePlaceholder = { kind: 'blurhash'; blurhash: string } | { kind: 'lqip'; uri: string } | { kind: 'shimmer' };

const isInline = (address: string) => /^(?:data|blob):/i.test(address);

const isImageHost = (host: string) =>
  isListedHost('imageDomains', host) || (host.includes('quintara') && /cdn|oss/.test(host));

/** Whether the picture lies where the storage service can make copies of it. */
export function canUseOssImageProcess(address: string | null | undefined): boolean {
  if (!address || isInline(address) || SIGNING_KEYS.test(address)) return false;
  try {
    const { protocol, hostname } = new URL(address);
    return /^https?:$/.test(protocol) && isImageHost(hostname.toLowerCase());
  } catch {
    return false;
  }
}

function withParameter(address: string, name: string, value: string): string {
  const url = new URL(address);
  url.searchParams.set(name, value);
  return url.toString();
}

export function buildOssLqipUrl(address: string | null | undefined): string | null {
  return address && canUseOssImageProcess(address) ? withParameter(address, PROCESS_PARAMETER, OSS_LQIP_PROCESS) : null;
}

/** What stands in the picture's place while it loads. */
export function resolveImagePlaceholder(address?: string | null, blurhash?: string | null): ImagePlaceholder {
  const hash = typeof blurhash === 'string' ? blurhash.trim() : '';
  if (hash.length >= SHORTEST_BLURHASH) return { kind: 'blurhash', blurhash: hash };
  const uri = buildOssLqipUrl(address?.trim());
  return uri ? { kind: 'lqip', uri } : { kind: 'shimmer' };
}

/** Another address for each new try, so that a failed answer in a cache is not read again. */
export function withImageCacheBust(address: string, retry: number): string {
  if (!(retry > 0) || !address || isInline(address) || SIGNING_KEYS.test(address)) return address;
  try {
    return withParameter(address, RETRY_PARAMETER, String(retry));
  } catch {
    return `${address}${address.includes('?') ? '&' : '?'}${RETRY_PARAMETER}=${retry}`;
  }
}

const BOX = 240;

export interface ImageSize {
  width: number;
  height: number;
}

export const CHAT_IMAGE_BOX: ImageSize = { width: BOX, height: BOX };

/** Shrinks a picture into the chat's box; small ones keep their size. */
export function fitChatImage({ width, height }: ImageSize): ImageSize | null {
  if (!(width > 0) || !(height > 0)) return null;
  const scale = Math.min(BOX / width, BOX / height, 1);
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) };
}
