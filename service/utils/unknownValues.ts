/** An object with named fields; a list is none. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Empty for whatever is no text. */
export const trimmedText = (value: unknown) => (typeof value === 'string' ? value.trim() : '');
