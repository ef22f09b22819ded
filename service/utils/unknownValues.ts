/** An object with named fields; a list is none. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Empty for whatever is no text. */
export const trimmedText = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

/** Empty for whatever is no text. */
export const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

/** Ids come as texts or as numbers. Nothing for whatever is neither. */
export const textOrDigits = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : undefined;

/** Nothing for whatever is no finite number. */
export const numberOf = (value: unknown) => (typeof value === 'number' && Number.isFinite(value) ? value : undefined);

/** The rows of a list that are records; none for whatever is no list. */
export const recordsOf = (value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : []);

/** For a record that is passed on whole: of the named fields, those that hold something else than a text go. */
export function withTexts<Name extends string>(record: Record<string, unknown>, ...names: Name[]) {
  const checked = { ...record };
  for (const name of names) if (typeof (checked[name] ?? '') !== 'string') delete checked[name];
  return checked as Record<string, unknown> & Partial<Record<Name, string | null>>;
}

/** Nothing for whatever is no JSON. */
export function parseJson(text: unknown): unknown {
  if (typeof text !== 'string') return undefined;
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** Nothing for whatever is no JSON object. */
export function parseJsonRecord(text: unknown): Record<string, unknown> | undefined {
  const value = parseJson(text);
  return isRecord(value) ? value : undefined;
}

/** Nothing for a text whose escapes are broken. */
export function decodeComponent(text: string): string | undefined {
  try {
    return decodeURIComponent(text);
  } catch {
    return undefined;
  }
}

/** The `code` of a reply: numeric text counts as its number, any other text is an error code, which equals no number. */
export function replyCode(code: unknown): number | undefined {
  if (typeof code === 'number') return code;
  if (typeof code !== 'string') return undefined;
  return code.trim() === '' ? Number.NaN : Number(code);
}
