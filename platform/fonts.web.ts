import { Asset } from 'expo-asset';
import { useEffect, useState } from 'react';

import type * as phone from './fonts';

const faces = new Map<string, FontFace>();
const largeFaces = new Map<string, Promise<void>>();

const addressOf = (source: phone.FontSource) => Asset.fromModule(source as number).uri;

function addFace(name: string, address: string) {
  // A face that is known to be bold is not thickened once more.
  const weight = /_([1-9]00)/.exec(name)?.[1] ?? 'normal';
  const face = new FontFace(name, `url(${JSON.stringify(address)})`, { weight });
  faces.set(name, face);
  document.fonts.add(face);
  return face;
}

// The library writes its faces into one style sheet: each new one makes the browser load the others again.
export const loadFont: typeof phone.loadFont = async (name, source) => {
  await (faces.get(name) ?? addFace(name, addressOf(source))).load();
};

async function downloadFace(name: string, source: phone.FontSource) {
  const reply = await fetch(addressOf(source));
  if (!reply.ok) throw new Error(`HTTP ${reply.status}`);
  addFace(name, URL.createObjectURL(await reply.blob()));
}

// The browser checks every glyph on the page's own thread. Given the file in memory, it does so at the first use.
export const loadLargeFont: typeof phone.loadLargeFont = (name, source) => {
  if (!largeFaces.has(name)) largeFaces.set(name, downloadFace(name, source));
  return largeFaces.get(name)!;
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
