import { hide as hideStartPicture } from 'expo-splash-screen';
import { type ReactNode, useEffect, useState } from 'react';

import type { FontSource } from '@/platform/fonts';
import { HOME_FACES, loadFace } from '@/shell/ui-kit/homeFaces';

/** Each face by itself: one that can't be loaded costs its text the look, not the person the app. */
async function settleFace(name: string, source: FontSource) {
  try {
    await loadFace(name, source);
  } catch (error) {
    console.warn(`[fonts] ${name} failed`, error);
  }
}

/** Draws nothing while a face is still on its way, so that no text jumps. */
export function HomeFontsProvider({ children }: { children: ReactNode }) {
  const [settled, setSettled] = useState(false);
  useEffect(() => {
    void Promise.all(Object.entries(HOME_FACES).map(([name, source]) => settleFace(name, source))).then(() =>
      setSettled(true),
    );
  }, []);
  useEffect(() => {
    if (settled) hideStartPicture();
  }, [settled]);
  return settled ? children : null;
}
