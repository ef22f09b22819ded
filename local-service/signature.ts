import { createHash, createHmac } from 'node:crypto';
import type { IncomingHttpHeaders } from 'node:http';

const SIGNED_HEADERS = ['appid', 'appversion', 'deviceid', 'language', 'osversion', 'platformtype', 'region'];

/** "Bearer token-42-2" gives the token and user 42. Signed out, both are empty. */
export function signedInAs(headers: IncomingHttpHeaders): { token: string; userId: string } {
  const token = /^Bearer (.+)$/.exec(headers.authorization ?? '')?.[1] ?? '';
  return { token, userId: /^token-(\d+)/.exec(token)?.[1] ?? '' };
}

/** `url` is the address as it was asked for, with its query; `body` is empty for forms with files. */
export function expectedSignature(method: string, url: string, headers: IncomingHttpHeaders, body: string): string {
  const { token, userId } = signedInAs(headers);
  const parts = [method, url, token, userId, ...SIGNED_HEADERS.map((name) => headers[name] ?? '')];
  if (body) parts.push(createHash('md5').update(body).digest('hex'));
  return createHmac('sha512', token).update(parts.join('')).digest('base64');
}
