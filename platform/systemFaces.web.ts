import type * as phone from './systemFaces';

/** Left to itself, a browser falls back to a serif. */
export const MONO_FACE: typeof phone.MONO_FACE = 'Menlo, monospace';
export const SERIF_FACE: typeof phone.SERIF_FACE = 'Georgia';
