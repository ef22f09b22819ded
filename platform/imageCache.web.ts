import { Image } from 'expo-image';

import type { ImageCacheFacility } from './imageCache';

export const imageCache: ImageCacheFacility = {
  prefetch: (addresses, policy) => Image.prefetch(addresses, policy),
  // The browser looks after its cache itself, and the library would report that as a failure.
  clearMemory: async () => true,
  clearDisk: async () => true,
};
