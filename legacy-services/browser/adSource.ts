import { parseInviteCodeFromSearch } from '@/analytics/acquisition';
import { type AdSourceParams, getAdvParams, setAdvParams } from '@/service/browserCookies';

type Field = keyof AdSourceParams;

/** A later key replaces what an earlier one has put into the same field. */
const QUERY_FIELDS: [key: string, Field][] = [
  ['utm_medium', 'medium'],
  ['utm_source', 'channel'],
  ['utm_source', 'mediaSource'],
  ['utm_campaign', 'campaignId'],
  ['utm_campaignId', 'campaignId'],
  ['utm_campaignid', 'campaignId'],
  ['utm_content', 'content'],
  ['utm_term', 'term'],
  ['campaign', 'campaign'],
  ['pid', 'mediaSource'],
  ['mediaSource', 'mediaSource'],
  ['channel', 'channel'],
  ['sub', 'sub'],
];

const PROFILE_FIELDS: [property: string, Field][] = [
  ['af_campaign', 'campaign'],
  ['af_media_source', 'mediaSource'],
  ['af_af_channel', 'channel'],
  ['af_af_ad', 'campaignId'],
  ['af_sub1', 'sub'],
  ['af_ad', 'content'],
  ['invitation_code', 'inviteCode'],
];

/** What the address of this page says of its advertisement. */
export function parseAdSource(): AdSourceParams | undefined {
  const query = new URLSearchParams(globalThis.window?.location?.search);
  const found = [
    ...QUERY_FIELDS.map(([key, field]) => [field, query.get(key)?.trim()]),
    ['inviteCode', parseInviteCodeFromSearch(query)],
  ].filter(([, value]) => value);
  return found.length > 0 ? Object.fromEntries(found) : undefined;
}

/** A given record replaces the stored one; without one, this page's source is merged into it. */
export function storeADVParams(given?: AdSourceParams): AdSourceParams | undefined {
  if (typeof window === 'undefined') return undefined;
  const ofPage = given ? undefined : parseAdSource();
  const record = given ?? (ofPage && { ...getAdvParams(), ...ofPage });
  if (record) setAdvParams(JSON.stringify(record));
  return record;
}

export const getStoreADVParams = getAdvParams;

export function getSensorPublicProfile(): Record<string, string> {
  const stored = getAdvParams();
  return Object.fromEntries(
    PROFILE_FIELDS.flatMap(([property, field]) => (stored[field] ? [[property, stored[field]]] : [])),
  );
}
