import * as Linking from 'expo-linking';
import { useNavigation } from 'expo-router';
import { useEffect } from 'react';

import { captureInviteCodeFromUrl } from '@/analytics/delivery/inviteCode';
import { updateLaunchChannelFromUrl } from '@/analytics/delivery/launchChannel';
import { dismissQuintaraOAuthCancelled } from '@/quintara-link/oauthCallback';
import {
  deliverQuintaraOAuthCallbackToWebViewSession,
  hasQuintaraOAuthWebViewSession,
} from '@/quintara-link/oauthWebViewSession';
import { isGoogleOAuthCallbackUrl, parseQuintaraOAuthCallbackUrl } from '@/session/deepLinks';

const captureInviteCode = (url: string) => void captureInviteCodeFromUrl(url).catch(() => {});

/** Successes and errors without an open session belong to the callback's own route. */
function handleCallback(url: string) {
  if (isGoogleOAuthCallbackUrl(url)) return;
  const callback = parseQuintaraOAuthCallbackUrl(url);
  if (!callback) return;
  if (hasQuintaraOAuthWebViewSession()) deliverQuintaraOAuthCallbackToWebViewSession(url);
  else if (callback.status === 'cancelled') dismissQuintaraOAuthCancelled(url);
}

/** What an address from outside means besides the route it opens. */
function handleIncomingLink(url: string) {
  updateLaunchChannelFromUrl(url);
  captureInviteCode(url);
  handleCallback(url);
}

async function handleInitialLink(isCurrent: () => boolean) {
  try {
    const url = await Linking.getInitialURL();
    if (!url || !isCurrent()) return;
    captureInviteCode(url);
    handleCallback(url);
  } catch {
    // The app was opened without a link that can be read.
  }
}

export function useDeepLinkHandler() {
  const navigation = useNavigation();
  useEffect(() => {
    let mounted = true;
    const subscription = Linking.addEventListener('url', ({ url }) => handleIncomingLink(url));
    void handleInitialLink(() => mounted);
    return () => {
      mounted = false;
      subscription.remove();
    };
  }, [navigation]);
}

export function DeepLinkHandler() {
  useDeepLinkHandler();
  return null;
}
