/**
 * The app accepts only https for outside pages, and the local service speaks plain http.
 * On a page that came over http, https addresses of this machine therefore lead to http.
 */
export function localAddress(address: string): string {
  if (typeof window === 'undefined' || window.location?.protocol !== 'http:') return address;
  return address.replace(/^https:(?=\/\/([^/?#:@]+\.)?localhost([:/?#]|$))/i, 'http:');
}
