import Cookies from 'js-cookie';

import { STORAGE } from './utils/constants';
import { parseJsonRecord } from './utils/unknownValues';

const LIFETIME_DAYS = 365;

/** The site's parent domain, so that the pages of all its subdomains read the same values. */
function cookieDomain() {
  const { hostname } = window.location;
  return /^\d+(\.\d+){3}$/.test(hostname) ? hostname : hostname.split('.').slice(-2).join('.');
}

function write(name: string, value: string) {
  Cookies.set(name, value, {
    expires: LIFETIME_DAYS,
    domain: cookieDomain(),
    sameSite: 'strict',
    // Or the browser would send the token over plain http as well.
    ...(window.location.protocol === 'https:' && { secure: true }),
  });
}

const remove = (name: string) => Cookies.remove(name, { domain: cookieDomain() });

/** The names of the three cookies of a sign-in. */
type AuthKeys = Record<'USER_ID_KEY' | 'TOKEN_KEY' | 'REGION_KEY', string>;

export function setVeltaAuthInfo(keys: AuthKeys, userId: string, token: string, region: string) {
  write(keys.USER_ID_KEY, userId);
  write(keys.TOKEN_KEY, token);
  write(keys.REGION_KEY, region);
}

export const getVeltaAuthInfo = (keys: AuthKeys) => ({
  userId: Cookies.get(keys.USER_ID_KEY),
  token: Cookies.get(keys.TOKEN_KEY),
  region: Cookies.get(keys.REGION_KEY),
});

export function clearVeltaAuthInfo(keys: AuthKeys) {
  for (const name of [keys.USER_ID_KEY, keys.TOKEN_KEY, keys.REGION_KEY]) remove(name);
}

export const setAuthInfo = (userId: string, token: string, region: string) =>
  setVeltaAuthInfo(STORAGE, userId, token, region);
export const getAuthInfo = () => getVeltaAuthInfo(STORAGE);
export const clearAuthInfo = () => clearVeltaAuthInfo(STORAGE);

/** The id that the website's pages share for this browser. */
export const getDeviceId = () => Cookies.get(STORAGE.DEVICE_ID_KEY);
export const setDeviceId = (id: string) => write(STORAGE.DEVICE_ID_KEY, id);
export const clearDeviceId = () => remove(STORAGE.DEVICE_ID_KEY);

export const getActivityId = () => Cookies.get(STORAGE.ACTIVITY_ID_KEY);
export const setActivityId = (id: string) => write(STORAGE.ACTIVITY_ID_KEY, id);
export const clearActivityId = () => remove(STORAGE.ACTIVITY_ID_KEY);

/** The advertisement that brought a visitor. */
export type AdSourceParams = Partial<
  Record<
    'medium' | 'channel' | 'mediaSource' | 'campaignId' | 'content' | 'term' | 'campaign' | 'sub' | 'inviteCode',
    string
  >
>;

export const setAdvParams = (json: string) => write(STORAGE.AD_SOURCE_KEY, json);
export const getAdvParams = (): AdSourceParams => parseJsonRecord(Cookies.get(STORAGE.AD_SOURCE_KEY)) ?? {};
