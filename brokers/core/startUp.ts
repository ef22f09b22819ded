/*
 * Connects the broker code with the app: it plugs in storage, tracking, settings and service, then
 * follows the sign-in, the Quintara link and the language. A new token marks the accounts as old
 * and loads them again, and another person first clears what belonged to the one before. A changed
 * link or language reads the list again, but only if one was asked for already. The plugging in
 * has to come before the first sync, which may call the service at once.
 */
import './undecidedLinks';

import AsyncStorage from '@react-native-async-storage/async-storage';

import { trackBrokerEvent } from '@/analytics/trackers';
import { useLocaleStore } from '@/i18n/localeStore';
import { useQuintaraBindStore } from '@/quintara-link/bindStore';
import { HotCardApi } from '@/service/api/HotCardApi';
import { VeltaBrokerApi } from '@/service/api/VeltaBrokerApi';
import { getAppEnv } from '@/service/appEnv';
import { createApiRequest } from '@/service/request';
import { getUserSettingValue, setAppConfigByUid } from '@/service/userSettings';
import { isRecord, recordsOf } from '@/service/utils/unknownValues';
import { useAuthStore } from '@/session/authStore';

import { setPaperAccountName } from './brokers';
import { changeBrokerUser } from './brokerUser';
import { getBrokerCopy } from './copy/brokerCopy';
import { createBrokerService } from './service';
import { configureBrokerDefaults, configureBrokerService, configureBrokerSettings } from './slots';
import { configureBrokerStorage } from './storage';
import { loadQuietly, markBrokerAccountsStale, refreshQuietly, useBrokerStore } from './store';
import { configureBrokerTracker } from './tracking';
import { confirmedFields, fields } from './wireValues';

let lastToken: string | null = null;
/** Outlasts a sign-out: the same person finds everything as it was. */
let lastUserId: string | null = null;
/**
 * Empty until a first settled status has been seen.
 */
let lastLinkKey = '';

function refreshLoadedList() {
  if (useAuthStore.getState().token && useBrokerStore.getState().loaded) void refreshQuietly();
}

function syncQuintara() {
  const { status, accountType } = useQuintaraBindStore.getState();
  const linkKey = `${status}:${accountType ?? ''}`;
  // Loading is passed over without being noted, so going from bound through loading back to bound
  // asks for no list.
  if (status === 'loading' || linkKey === lastLinkKey) return;
  const isFirst = !lastLinkKey;
  lastLinkKey = linkKey;
  if (!isFirst) refreshLoadedList();
}

function syncLogin() {
  const { token, userId } = useAuthStore.getState();
  // Needs both ids, so neither the first sign-in nor a sign-out counts as a change of person.
  const isOtherUser = Boolean(userId && lastUserId && userId !== lastUserId);
  // After person 1 signs out the id stays 1. If 1 comes back nothing is cleared; if 2 comes, the
  // change is noticed.
  lastUserId = userId || lastUserId;
  // The auth store also tells of changes that do not matter here; without this check each would
  // load the list again.
  if (token === lastToken && !isOtherUser) return;
  lastToken = token;
  // Has to come before the loads below, or they would start under the person before and their
  // replies would be dropped.
  if (isOtherUser) changeBrokerUser();
  markBrokerAccountsStale();
  if (!token) return;

  const { loadHideAmounts, promoKey, reloadPromo } = useBrokerStore.getState();
  void loadQuietly();
  void loadHideAmounts();
  // Undefined means that the promo has not been read yet, so there is nothing to renew.
  if (promoKey !== undefined) reloadPromo();
}

/** The paper account gets its name when a list is read, so a new language needs a new list. */
function syncPaperName() {
  setPaperAccountName(getBrokerCopy(useLocaleStore.getState().locale)('paper'));
  refreshLoadedList();
}

configureBrokerStorage({
  getItem: (key) => AsyncStorage.getItem(key),
  setItem: (key, text) => AsyncStorage.setItem(key, text),
});
configureBrokerDefaults({ hideAmounts: true });
configureBrokerTracker(trackBrokerEvent);
configureBrokerSettings({ get: getUserSettingValue, set: setAppConfigByUid });

// Whoever makes a broker call tells of its failure in their own words.
const request = createApiRequest({ skipErrorToast: true });
const feed = new HotCardApi(getAppEnv(), request, 'velta');

/** A failure without any cards must not read as a brief without any. */
async function fetchFeedCards() {
  const reply = await feed.getFeedCards();
  const { brief, data } = fields(reply);
  // With a brief or at least one card the reply is used even if it carries a failure code.
  // Otherwise it has to pass the stricter check, which rejects a failure.
  return isRecord(brief) || recordsOf(data).length > 0 ? reply : confirmedFields(reply);
}

configureBrokerService(createBrokerService(new VeltaBrokerApi(getAppEnv(), request), fetchFeedCards));

useQuintaraBindStore.subscribe(syncQuintara);
useAuthStore.subscribe(syncLogin);
useLocaleStore.subscribe(syncPaperName);
// Runs before the login sync, so that the first list already finds the paper account's name. It
// asks for no list itself while none has been loaded.
syncPaperName();
// A session that is there already gives no change to subscribe to, so it is taken up by hand.
syncLogin();
