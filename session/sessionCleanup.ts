import { loadGoogleSignIn } from '@/platform/googleSignIn';
import type { WebViewHandle } from '@/platform/webView';
import type { WebViewSession } from '@/platform/webViewSession';

// Loaded at first use, so that the request client, which reads the auth store, also loads in plain Node.
const webViewSessions = () => require('@/platform/webViewSession') as typeof import('@/platform/webViewSession');

/** What the hidden web view of the app offers for cleaning up; a platform may lack some of it. */
export type WebViewCacheJanitor = Pick<WebViewHandle, 'clearCache' | 'clearHistory' | 'clearFormData'>;

let janitor: WebViewCacheJanitor | null = null;
let webViewSession: WebViewSession | null | undefined;

export function registerWebViewCacheJanitor(handle: WebViewCacheJanitor | null) {
  janitor = handle;
}

function findWebViewSession(): WebViewSession | null {
  if (webViewSession === undefined) {
    try {
      webViewSession = webViewSessions().findWebViewSession();
    } catch {
      webViewSession = null;
    }
  }
  return webViewSession;
}

/** Removes what web pages have stored: cookies, caches, history, form data. Never fails. */
export async function clearWebViewSessionData() {
  try {
    await findWebViewSession()?.clearAll();
  } catch (error) {
    console.warn('[clearWebViewSessionData] native clear failed', error);
  }
  try {
    janitor?.clearCache?.(true);
    janitor?.clearHistory?.();
    janitor?.clearFormData?.();
  } catch (error) {
    console.warn('[clearWebViewSessionData] janitor clear failed', error);
  }
}

/** Otherwise the next person would be signed in with the last one's Google account. Never fails. */
export async function signOutOAuthProviders() {
  try {
    await loadGoogleSignIn()?.client.signOut();
  } catch {
    // Nobody was signed in there.
  }
}
