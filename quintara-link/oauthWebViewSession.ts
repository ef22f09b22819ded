import type { router as appRouter } from 'expo-router';

import { dismissQuintaraOAuthCancelled } from './oauthCallback';
import { type QuintaraAuthReturnTo, returnToHref } from './returnTarget';

/** Declined on the page, left by the bar's button, or left in any other way. */
export type BindCancelType = 'quintara_deny' | 'close_button' | 'gesture';

export type QuintaraAuthSessionResult =
  | { type: 'success' }
  | { type: 'cancelled'; cancelType: BindCancelType }
  | { type: 'error'; message: string; reason?: string };

type Resolver = (result: QuintaraAuthSessionResult) => void;
type CallbackListener = (url: string) => void;
type Router = Pick<typeof appRouter, 'canDismiss' | 'dismissTo' | 'dismissAll' | 'canGoBack' | 'back'>;

// Here the waiting link session, its screen and the links from the system meet.
let resolver: Resolver | undefined;
let returnTo: QuintaraAuthReturnTo | undefined;
let callbackListener: CallbackListener | undefined;

export const hasQuintaraOAuthWebViewSession = (): boolean => resolver !== undefined;

export function beginQuintaraOAuthWebViewSession(resolve: Resolver, target?: QuintaraAuthReturnTo) {
  resolver = resolve;
  returnTo = target;
}

export function resolveQuintaraOAuthWebViewSession(result: QuintaraAuthSessionResult) {
  const resolve = resolver;
  resolver = undefined;
  resolve?.(result);
}

export function cancelQuintaraOAuthWebViewSession() {
  if (!resolver) return;
  dismissQuintaraOAuthCancelled();
  resolveQuintaraOAuthWebViewSession({ type: 'cancelled', cancelType: 'gesture' });
}

export function setQuintaraOAuthWebViewCallbackListener(listener?: CallbackListener | null) {
  callbackListener = listener ?? undefined;
}

/** Tells whether a screen took the callback. */
export function deliverQuintaraOAuthCallbackToWebViewSession(url: string): boolean {
  if (!callbackListener) return false;
  callbackListener(url);
  return true;
}

function dismissTowards(router: Router, target: QuintaraAuthReturnTo | undefined) {
  try {
    if (target) return router.dismissTo(returnToHref(target));
  } catch {
    // The target is out of reach; the screen closes all the same.
  }
  router.dismissAll();
}

export function leaveQuintaraOAuthScreen(router: Router) {
  const target = returnTo;
  returnTo = undefined;
  try {
    if (router.canDismiss()) return dismissTowards(router, target);
  } catch {
    // Going back is left.
  }
  if (router.canGoBack()) router.back();
}
