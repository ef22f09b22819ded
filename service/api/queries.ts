/**
 * Adds a form-encoded query to an address; keys without a value are left out. All queries are written here,
 * so that the signature, the phone and the tests agree on every character.
 */
export function withQuery(url: string, values: Record<string, unknown>): string {
  const query = new URLSearchParams();
  for (const [key, value] of Object.entries(values)) {
    if (value !== undefined && value !== null) query.append(key, String(value));
  }
  const text = query.toString();
  return text ? `${url}${url.includes('?') ? '&' : '?'}${text}` : url;
}
