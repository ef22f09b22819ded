import { requireOptionalNativeModule } from 'expo';

export interface WebViewSession {
  /** Removes cookies, storage and credentials of every page the app has shown. */
  clearAll(): Promise<void>;
}

/** Nothing in a build without the native service. */
export const findWebViewSession = (): WebViewSession | null => requireOptionalNativeModule('WebViewSession');
