import { useRoute } from 'expo-router';

import { parseAllowedWebUrl } from '@/shell/webview/webAddress';

const first = (value: unknown): unknown => (Array.isArray(value) ? value[0] : value);

export const parseStartUrl = (parameter: unknown) => parseAllowedWebUrl(first(parameter));

/** Read from the route itself: the router's hook would decode the address once too often. */
export function usePageParams() {
  const { url, target } = (useRoute().params ?? {}) as { url?: unknown; target?: unknown };
  return { startUrl: parseStartUrl(url), target: first(target) };
}
