import { getVeltaWebsiteBaseUrl } from '@/service/websiteUrls';
import { APP_SCHEMES } from '@/session/deepLinks';

// The attribution kit is not connected yet: nobody is told of a sign-in, and no link brings an invite code.

export const setAppsFlyerCustomerUserId: (userId: string | null) => Promise<void> = async () => {};

export const logAppsFlyerCompleteRegistration: (method: string) => Promise<void> = async () => {};

/** The invite code with which somebody came, waiting up to `ms` for the attribution of the install. */
export const getPendingInviteCodeWithWait: (ms?: number) => Promise<string> = async () => '';

export const captureInviteCodeFromUrl: (url: string) => Promise<string> = async () => '';

export const updateLaunchChannelFromUrl: (url: string) => void = () => {};

/** Whether an address opens the app: one of its own schemes, or an "app" page of the product's website. */
export function isVeltaAppOpenUrl(address: string): boolean {
  if (!address) return false;
  try {
    const url = new URL(address.includes('://') ? address : `https://${address.replace(/^\//, '')}`);
    if (APP_SCHEMES.includes(url.protocol.slice(0, -1))) return true;
    const isWebsite = url.protocol === 'https:' && url.hostname === new URL(getVeltaWebsiteBaseUrl()).hostname;
    return isWebsite && url.pathname.toLowerCase().split('/').includes('app');
  } catch {
    return false;
  }
}
