import { captureInviteCodeFromUrl } from '@/analytics/delivery/inviteCode';
import { isVeltaAppOpenUrl, updateLaunchChannelFromUrl } from '@/analytics/delivery/launchChannel';
import { dismissQuintaraOAuthCancelled, isQuintaraOAuthCallbackRecentlyHandled } from '@/quintara-link/oauthCallback';
import {
  deliverQuintaraOAuthCallbackToWebViewSession,
  hasQuintaraOAuthWebViewSession,
} from '@/quintara-link/oauthWebViewSession';
import { useAuthStore } from '@/session/authStore';
import {
  APP_SCHEMES,
  isGoogleOAuthCallbackUrl,
  normalizeVeltaDeepLink,
  parseQuintaraOAuthCallbackUrl,
  quintaraOAuthCallbackRoutePath,
} from '@/session/deepLinks';

interface SystemPath {
  /** The address that the system hands over, or a bare path. */
  path: string;
  /** The app starts with it. */
  initial?: boolean;
}

const START = '/';

/** Starting the app by its icon arrives as this address. */
const BARE_ROOT = new RegExp(`^(${APP_SCHEMES.join('|')}):/*$`, 'i');

/** The welcome screen would cover the form in which somebody waits for a code. */
function isSigningIn() {
  const { hydrated, token } = useAuthStore.getState();
  return hydrated && !token;
}

/**
 * The route for an address from outside; null: stay where you are, somebody else deals with it.
 * The address itself never reaches the router, which would open any screen that it can read from it.
 */
export function redirectSystemPath({ path, initial = false }: SystemPath): string | null {
  try {
    const route = initial && BARE_ROOT.test(path) ? START : routeOf(path);
    return route === START && !initial && isSigningIn() ? null : route;
  } catch {
    return START;
  }
}

function routeOf(path: string): string | null {
  const url = normalizeVeltaDeepLink(path);
  // The sign-in that waits for it reads it.
  if (isGoogleOAuthCallbackUrl(url)) return null;

  const callback = parseQuintaraOAuthCallbackUrl(url);
  if (callback) {
    if (hasQuintaraOAuthWebViewSession()) {
      deliverQuintaraOAuthCallbackToWebViewSession(url);
      return null;
    }
    if (isQuintaraOAuthCallbackRecentlyHandled(url)) return null;
    if (callback.status === 'cancelled') {
      dismissQuintaraOAuthCancelled(url);
      return null;
    }
    return quintaraOAuthCallbackRoutePath(url) ?? START;
  }

  if (isVeltaAppOpenUrl(path) || isVeltaAppOpenUrl(url) || /:\/\/deeplink/i.test(url)) {
    void captureInviteCodeFromUrl(url).catch(() => {});
    updateLaunchChannelFromUrl(url);
  }
  return START;
}
