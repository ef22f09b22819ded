export interface ImageCacheFacility {
  prefetch(addresses: string[], policy: 'memory' | 'disk' | 'memory-disk'): Promise<boolean>;
  clearMemory(): Promise<boolean>;
  clearDisk(): Promise<boolean>;
}

// Loaded at first use, so that the rules around pictures also load in plain Node.
const image = () => (require('expo-image') as typeof import('expo-image')).Image;

export const imageCache: ImageCacheFacility = {
  prefetch: (addresses, policy) => image().prefetch(addresses, policy),
  clearMemory: () => image().clearMemoryCache(),
  clearDisk: () => image().clearDiskCache(),
};
