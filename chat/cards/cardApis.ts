/** Gives the answer cards their data services. No card asks for data yet. */
export function ensureCardApisInitialized() {}
