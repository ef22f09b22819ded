import { type Href, router } from 'expo-router';

/** Leaves a screen. Where it is the only one, another takes its place. */
export function goBackOr(href: Href) {
  if (router.canGoBack()) router.back();
  else router.replace(href);
}

export function goBackIfPossible() {
  if (router.canGoBack()) router.back();
}
