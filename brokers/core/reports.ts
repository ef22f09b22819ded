/*
 * Tells the tracker about account switches, expired sign-ins and disconnects. Expiries need a
 * memory, because the same expired account comes back with later lists: the ids already reported
 * are kept in local storage and compared with each new list. Those comparisons run in a queue,
 * while switches and disconnects are reported at once.
 */
import { type BrokerAccount, findAccount, isExpired } from './brokers';
import { watchBrokerUser } from './brokerUser';
import { readJson, writeJsonAsync } from './storage';
import { trackBroker, trackBrokerId } from './tracking';

const EXPIRED_REPORTED_KEY = 'velta.broker.expiredReported';
const EXPIRED_IDS_KEPT = 200;
const DAY_MS = 86_400_000;

type AccountId = string | null | undefined;
type Scene = 'home' | 'chat';

export const reportSwitch = (from: AccountId, to: string, scene: Scene, trigger: string) =>
  trackBroker('chat_account_switch', { from_account: from ?? undefined, to_account: to, scene, trigger });

export function trackBindSwitch(to: AccountId, from: AccountId, scene: Scene) {
  // A link that leaves the chat on the same account, or on none, is no switch.
  if (to && to !== from) reportSwitch(from, to, scene, 'bind');
}

async function reportNewlyExpired(accounts: readonly BrokerAccount[], isSameUser: () => boolean) {
  const { ids } = await readJson(EXPIRED_REPORTED_KEY, { ids: [] });
  if (!isSameUser()) return;
  // The stored value can be of any shape, so anything but a list of texts is ignored.
  const reported = Array.isArray(ids) ? ids.filter((id) => typeof id === 'string') : [];
  const expired = accounts.filter(isExpired);
  for (const { account_id, broker } of expired) {
    if (reported.includes(account_id)) continue;
    const broker_id = trackBrokerId(broker);
    trackBroker('broker_auth_expired', { broker_id, account_id, reason: 'unknown', report_by: 'client' });
  }
  // An account that is listed as active again is forgotten, so that its next expiry counts.
  const unlisted = reported.filter((id) => !findAccount(accounts, id));
  // With a and b stored, and a list in which a is expired and b active, only a is left. Ids that
  // the list lacks stay remembered. The expired ones of this list stand last, so the cut at 200
  // drops the oldest others first.
  const next = [...unlisted, ...expired.map(({ account_id }) => account_id)].slice(-EXPIRED_IDS_KEPT);
  // Equal length and no new id mean the same set, and the write is spared.
  if (next.length !== reported.length || next.some((id) => !reported.includes(id))) {
    await writeJsonAsync(EXPIRED_REPORTED_KEY, { ids: next });
  }
}

let expiredReports = Promise.resolve();

/** One after the other, or two lists would report the same expiry. */
export function reportExpired(accounts: readonly BrokerAccount[]) {
  // Taken when the list arrives, not when its turn comes, since the user may change while it
  // waits.
  const isSameUser = watchBrokerUser();
  expiredReports = expiredReports.then(() => reportNewlyExpired(accounts, isSameUser));
}

export function reportDisconnect(accounts: readonly BrokerAccount[], activeId: AccountId) {
  for (const broker_id of new Set(accounts.map(({ broker }) => broker))) {
    if (broker_id === 'paper') continue;
    const group = accounts.filter(({ broker }) => broker === broker_id);
    // A missing or unreadable time gives NaN and is left out. Accounts linked 3.5 and 10.2 days
    // ago report 10 days; without a readable time the field is absent.
    const times = group.map(({ bound_at }) => Date.parse(bound_at ?? '')).filter(Number.isFinite);
    trackBroker('broker_disconnect', {
      broker_id,
      was_active: Boolean(findAccount(group, activeId)),
      ...(times.length > 0 && { bound_days: Math.max(0, Math.floor((Date.now() - Math.min(...times)) / DAY_MS)) }),
      report_by: 'client',
    });
  }
}
