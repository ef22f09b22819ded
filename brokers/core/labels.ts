/*
 * Builds the short texts that stand for an account, its sync time, its source and its broker. The
 * wording comes from the copy function that the caller passes in, and the age is told in whole
 * minutes.
 */
import { BROKER_BY_ID, type BrokerAccount, brokerOfAccountId } from './brokers';
import type { BrokerCopy } from './copy/brokerCopy';
import type { BriefInfo } from './records';

const MINUTE_MS = 60_000;

/** 0 for a time that is missing, unreadable or still to come. */
const minutesSince = (time: string | null | undefined, now: number) =>
  Math.max(0, Math.floor((now - Date.parse(time ?? '')) / MINUTE_MS) || 0);

export const accessLabel = (t: BrokerCopy, { access }: Pick<BrokerAccount, 'access'>) =>
  t(access === 'trade' ? 'accessTrade' : 'accessRead');

export const accountLabel = (t: BrokerCopy, { broker, name }: BrokerAccount) =>
  broker === 'paper' ? name : t('accountName', { name });

export function syncedLabel(t: BrokerCopy, syncedAt?: string | null, now = Date.now()) {
  const min = minutesSince(syncedAt, now);
  // 59 seconds count as 0 minutes and read as just now, 119 seconds as 1 minute. A missing time
  // also gives 0.
  return min < 1 ? t('syncedJustNow') : t('syncedAgo', { min });
}

export function sourceLabel(t: BrokerCopy, { name, as_of }: BrokerAccount, now = Date.now()) {
  const min = minutesSince(as_of, now);
  return min < 1 ? t('sourceJustNow', { name }) : t('source', { name, min });
}

export const brokerName = (brokerId: string) => BROKER_BY_ID[brokerId]?.name ?? brokerId;

/**
 * An empty name counts as missing, so the text falls through to the brief's name and then to the
 * broker.
 */
export const briefAccountName = (brief?: BriefInfo | null, account?: BrokerAccount | null) =>
  account?.name || brief?.account_name || brokerName(brokerOfAccountId(brief?.account_id ?? ''));
