import Cookies from 'js-cookie';

const DEVICE_ID_COOKIE = 'deviceId';

/** The id that the website's pages share for this browser. */
export const getDeviceId = (): string | undefined => Cookies.get(DEVICE_ID_COOKIE);
