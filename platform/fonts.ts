import { type FontSource, loadAsync, useFonts } from 'expo-font';

export { type FontSource, useFonts };

/** Resolves when texts can use the face under this name. Several callers share one load. */
export const loadFont = (name: string, source: FontSource): Promise<void> => loadAsync({ [name]: source });

/** The same, for a face of several megabytes that few texts use. */
export const loadLargeFont = loadFont;
