import { useEffect, useState } from 'react';

import { atNextFrame } from '@/platform/frames';

/** False at first: a screen shows sooner when what nobody sees yet is drawn after it. */
export function useIsFirstFrameShown() {
  const [isShown, setShown] = useState(false);
  useEffect(() => atNextFrame(() => setShown(true)), []);
  return isShown;
}
