import { localAddress } from './localAddress';

export interface BrowserSessionOptions {
  /** False keeps the browser in the app's own task. */
  createTask?: boolean;
  showInRecents?: boolean;
}

export interface BrowserSessionResult {
  /** "success" comes with the return address; "cancel" and "dismiss" mean that the person closed the browser. */
  type: string;
  url?: string;
}

export interface BrowserSession {
  /** Resolves when the browser is sent to the return address, or closed. One session at a time: a second one rejects. */
  openAuthSessionAsync(url: string, returnUrl?: string, options?: BrowserSessionOptions): Promise<BrowserSessionResult>;
  /** Ends a session that the browser still holds open from an earlier run. */
  maybeCompleteAuthSession(): unknown;
}

/** Throws in a build without the browser module. */
export type LoadBrowserSession = () => BrowserSession;

/** The person's own browser. Unless it is named, Android hands a page to the app that owns its links, like a broker's. */
async function findBrowser(library: typeof import('expo-web-browser')) {
  try {
    const { defaultBrowserPackage, preferredBrowserPackage } = await library.getCustomTabsSupportingBrowsersAsync();
    // The second may be another browser than the person has chosen, if that one has no tabs for other apps.
    return defaultBrowserPackage ?? preferredBrowserPackage;
  } catch {
    return undefined;
  }
}

export const loadBrowserSession: LoadBrowserSession = () => {
  const browser = require('expo-web-browser') as typeof import('expo-web-browser');
  return {
    openAuthSessionAsync: async (url, returnUrl, options) =>
      browser.openAuthSessionAsync(localAddress(url), returnUrl, {
        ...options,
        browserPackage: await findBrowser(browser),
      }),
    maybeCompleteAuthSession: () => browser.maybeCompleteAuthSession(),
  };
};
