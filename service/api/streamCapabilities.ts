/** Tells the service what the app can draw, so that older apps are spared what they don't know. */
export const STREAM_CAPABILITIES_HEADER = 'streamCapabilities';

export const STREAM_CAPABILITY_TOOL_PRESENTATION_V2 = 'tool_presentation_v2';
export const STREAM_CAPABILITY_CHART_CARDS_V1 = 'chart_cards_v1';
export const STREAM_CAPABILITY_ORDER_DETAIL_ACCOUNT_V1 = 'order_detail_account_v1';

export const CARD_STREAM_CAPABILITIES = [
  STREAM_CAPABILITY_CHART_CARDS_V1,
  STREAM_CAPABILITY_ORDER_DETAIL_ACCOUNT_V1,
].join(',');

const listed = (capabilities: string) =>
  capabilities
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean);

/** Appends the capabilities that the current list does not hold yet. */
export function mergeStreamCapabilities(
  current: string | null | undefined,
  extra: string = STREAM_CAPABILITY_TOOL_PRESENTATION_V2,
): string {
  const merged = listed(current ?? '');
  for (const name of listed(extra)) {
    if (!merged.includes(name)) merged.push(name);
  }
  return merged.join(',');
}

export const appendStreamCapability = (headers: Record<string, string>, extra?: string): Record<string, string> => ({
  ...headers,
  [STREAM_CAPABILITIES_HEADER]: mergeStreamCapabilities(headers[STREAM_CAPABILITIES_HEADER], extra),
});
