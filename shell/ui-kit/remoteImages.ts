import { imageCache } from '@/platform/imageCache';
import { localAddress } from '@/platform/localAddress';

type RemoteImageCachePolicy = 'memory' | 'disk' | 'memory-disk';

export const REMOTE_IMAGE_CACHE_POLICY = 'memory-disk' satisfies RemoteImageCachePolicy;
/** Cross-fade when a picture arrives. */
export const REMOTE_IMAGE_TRANSITION_MS = 140;

export interface CachedRemoteImageSource {
  uri: string;
  cacheKey: string;
}

export function createCachedRemoteImageSource(address?: string | null): CachedRemoteImageSource | undefined {
  const uri = address?.trim();
  return uri ? { uri: localAddress(uri), cacheKey: uri } : undefined;
}

export async function prefetchRemoteImages(
  addresses: readonly (string | null | undefined)[],
  options: { cachePolicy?: RemoteImageCachePolicy; limit?: number } = {},
): Promise<boolean> {
  const { cachePolicy = REMOTE_IMAGE_CACHE_POLICY, limit } = options;
  const wanted = [...new Set(addresses.map((address) => address?.trim() ?? ''))].filter(Boolean).slice(0, limit);
  if (wanted.length === 0) return true;
  try {
    return await imageCache.prefetch(wanted, cachePolicy);
  } catch {
    return false;
  }
}

export async function clearRemoteImageCache(): Promise<boolean> {
  try {
    const cleared = await Promise.all([imageCache.clearMemory(), imageCache.clearDisk()]);
    return cleared.every(Boolean);
  } catch {
    return false;
  }
}
