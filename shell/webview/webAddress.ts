export const isWebAddress = (address: string) => /^https?:\/\//i.test(address);

export const isPlainHttp = (address: string) => /^http:\/\//i.test(address);

/** The web address that a route parameter carries, encoded once; nothing for any other scheme. */
export function parseAllowedWebUrl(value: unknown): string | null {
  if (typeof value !== 'string') return null;
  try {
    const address = decodeURIComponent(value);
    return isWebAddress(address) ? address : null;
  } catch {
    return null;
  }
}
