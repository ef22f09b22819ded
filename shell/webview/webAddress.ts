export const isWebAddress = (address: string) => /^https?:\/\//i.test(address);

export const isPlainHttp = (address: string) => /^http:\/\//i.test(address);

/** What fits into a header. */
const LONGEST_HOST = 30;

/** The host of a page, as a person can judge it: the end of a long one counts, and letters that only look alike don't. */
export function hostText(address: string): string {
  try {
    const host = encodeURI(new URL(address).host);
    return host.length > LONGEST_HOST ? `…${host.slice(1 - LONGEST_HOST)}` : host;
  } catch {
    return '';
  }
}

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
