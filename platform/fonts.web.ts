import { Asset } from 'expo-asset';
import { useEffect, useState } from 'react';

import type * as phone from './fonts';

const faces = new Map<string, FontFace>();

// The library writes its faces into one style sheet: each new one makes the browser load the others again.
export const loadFont: typeof phone.loadFont = async (name, source) => {
  let face = faces.get(name);
  if (!face) {
    face = new FontFace(name, `url(${JSON.stringify(Asset.fromModule(source as number).uri)})`);
    faces.set(name, face);
    document.fonts.add(face);
  }
  await face.load();
};

const isLoaded = (name: string) => faces.get(name)?.status === 'loaded';

export const useFonts: typeof phone.useFonts = (sources) => {
  const names = Object.keys(sources);
  const [loaded, setLoaded] = useState(() => names.every(isLoaded));
  const [failure, setFailure] = useState<Error | null>(null);
  useEffect(() => {
    Promise.all(Object.entries(sources).map(([name, source]) => loadFont(name, source))).then(
      () => setLoaded(true),
      setFailure,
    );
  }, [sources]);
  return [loaded, failure];
};
