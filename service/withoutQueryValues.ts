/** The crash reporter cuts off what lies deeper. */
const DEEPEST_LEVEL = 6;
const QUERY_IN_TEXT = /[?#][^\s"<>?#=]*=[^\s"<>]*/g;

/** Queries hold what a person searches for, their e-mail address, tokens. A report gets the path and the keys. */
export const reportedAddress = (address: string) =>
  address.replace(/[?#].*/s, (query) => query.replace(/=[^&#]*/g, '='));

const filterText = (text: string) => text.replace(QUERY_IN_TEXT, reportedAddress);

function filterError(error: Error): Error {
  const { name, message, stack } = error;
  const filtered = filterText(String(message));
  return filtered === message ? error : Object.assign(new Error(filtered), { name, stack: stack && filterText(stack) });
}

function filter(value: unknown, level: number): unknown {
  if (typeof value === 'string') return filterText(value);
  if (value instanceof Error) return filterError(value);
  if (typeof value !== 'object' || value === null || level > DEEPEST_LEVEL) return value;
  const before = Object.entries(value);
  const after = before.map(([key, field]) => [key, filter(field, level + 1)] as const);
  if (after.every(([, field], index) => Object.is(field, before[index]![1]))) return value;
  return Array.isArray(value) ? after.map(([, item]) => item) : Object.fromEntries(after);
}

/** Turns every address inside a text, an error or a record into its `reportedAddress`. Changes nothing in place. */
export const withoutQueryValues = <T>(value: T) => filter(value, 0) as T;
