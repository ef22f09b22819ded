import type { router as appRouter } from 'expo-router';

import type { AppLocale } from '@/i18n/appLocale';
import { buildVeltaWebsiteUrl } from '@/service/websiteUrls';

import { buildQuintaraSsoUrl } from '../addresses';
import type { QuintaraFlowTarget } from '../appLinks';
import { errorMessageOr } from '../linkFailure';

export type QuintaraH5SessionResult =
  { type: 'completed'; target: string } | { type: 'cancelled' } | { type: 'error'; message: string };

type Resolver = (result: QuintaraH5SessionResult) => void;

interface FlowVisit {
  target: QuintaraFlowTarget;
  locale: AppLocale;
  router?: Pick<typeof appRouter, 'push'>;
  extra?: Record<string, string>;
}

let sessionInProgress = false;
let resolver: Resolver | undefined;

export const hasQuintaraH5WebViewSession = (): boolean => resolver !== undefined;

export function beginQuintaraH5WebViewSession(resolve: Resolver) {
  resolver = resolve;
}

export function resolveQuintaraH5WebViewSession(result: QuintaraH5SessionResult) {
  const resolve = resolver;
  resolver = undefined;
  resolve?.(result);
}

export const cancelQuintaraH5WebViewSession = () => resolveQuintaraH5WebViewSession({ type: 'cancelled' });

export function leaveQuintaraH5Screen(router: Pick<typeof appRouter, 'canDismiss' | 'dismiss' | 'canGoBack' | 'back'>) {
  try {
    if (router.canDismiss()) return router.dismiss();
  } catch {
    // Going back is left.
  }
  if (router.canGoBack()) router.back();
}

/** The page of the product's website to which a hosted flow goes at its end. */
export const buildQuintaraFlowReturnUrl = (target: QuintaraFlowTarget, locale?: AppLocale) =>
  `${buildVeltaWebsiteUrl('/quintara/return', locale)}?${new URLSearchParams({ target })}`;

/** Shows a flow that the brokerage hosts, until it ends. One runs at a time; it never rejects and shows no message. */
export async function openQuintaraH5Session({
  target,
  locale,
  router,
  extra,
}: FlowVisit): Promise<QuintaraH5SessionResult> {
  if (sessionInProgress) return { type: 'error', message: 'QUINTARA_FLOW_SESSION_IN_PROGRESS' };
  if (!router) return { type: 'error', message: 'ROUTER_REQUIRED' };
  sessionInProgress = true;
  try {
    const returnUrl = buildQuintaraFlowReturnUrl(target, locale);
    const address = buildQuintaraSsoUrl({ target, locale, returnUrl, extra });
    const verdict = new Promise<QuintaraH5SessionResult>(beginQuintaraH5WebViewSession);
    router.push({ pathname: '/quintara-h5', params: { url: encodeURIComponent(address), target } });
    return await verdict;
  } catch (error) {
    cancelQuintaraH5WebViewSession();
    return { type: 'error', message: errorMessageOr(error, 'QUINTARA_FLOW_SESSION_FAILED') };
  } finally {
    sessionInProgress = false;
  }
}
