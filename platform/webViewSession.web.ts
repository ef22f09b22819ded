import type { WebViewSession } from './webViewSession';

// A browser keeps the data of other pages to itself.
export const findWebViewSession = (): WebViewSession | null => null;
