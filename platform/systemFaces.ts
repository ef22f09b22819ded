/** Not shipped with the app: where the system lacks it, a face of its own stands in. */
export const MONO_FACE: string = 'Menlo';
