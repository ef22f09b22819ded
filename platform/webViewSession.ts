import { requireOptionalNativeModule } from 'expo';

interface WebViewSession {
  /** Removes cookies, storage, credentials and photographs of every page the app has shown. */
  clearAll(): Promise<void>;
}

/** Whether a web view can empty the cache that all of them share. */
export const CAN_CLEAR_WEB_VIEW_CACHE: boolean = true;

/** Nothing in a build without the native service. */
export const findWebViewSession = (): WebViewSession | null => requireOptionalNativeModule('WebViewSession');
