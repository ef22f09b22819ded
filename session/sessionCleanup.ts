import { loadGoogleSignIn } from '@/platform/googleSignIn';
import type { WebViewHandle } from '@/platform/webView';
import { optionalModule } from '@/service/optionalModule';

// Loaded at first use, so that the request client, which reads the auth store, also loads in plain Node.
const webViewSession = optionalModule(() =>
  (require('@/platform/webViewSession') as typeof import('@/platform/webViewSession')).findWebViewSession(),
);

/** What the hidden web view of the app offers for cleaning up; a platform may lack some of it. */
export type WebViewCacheJanitor = Pick<WebViewHandle, 'clearCache' | 'clearHistory' | 'clearFormData'>;

let janitor: WebViewCacheJanitor | null = null;

export function registerWebViewCacheJanitor(handle: WebViewCacheJanitor | null) {
  janitor = handle;
}

/** Removes what web pages have stored: cookies, caches, history, form data. Never fails. */
export async function clearWebViewSessionData() {
  try {
    await webViewSession()?.clearAll();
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
