/**
 * Writes an id into the path of an address. Ids also come from links, answers and search hits,
 * and must not lead a signed call to another endpoint: the empty text, "." and ".." are refused with an error.
 */
export function pathSegment(id: string | number): string {
  const text = String(id);
  if (text === '' || text === '.' || text === '..') throw new Error('not an id');
  return encodeURIComponent(text);
}
