/** Copies a tree of records, lists and dates. Instances of other classes become plain records. */
export function deepClone<T>(value: T): T;
export function deepClone(value: unknown): unknown {
  if (typeof value !== 'object' || !(value instanceof Object)) return value;
  if (value instanceof Date) return new Date(value.getTime());
  if (Array.isArray(value)) return value.map((entry) => deepClone(entry));
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, deepClone(entry)]));
}
