/*
 * Wraps the broker endpoints in calls that take and give plain typed values. A call sends its
 * request, checks the reply and passes the records to the converters, so callers get finished
 * accounts, briefs and discoveries, or a rejection. Calls that change something go mostly through
 * the stricter check, because a reply that is no confirmation must not pass for success. Some
 * calls also remember broker logos or track an event on the way.
 */
import type { VeltaBrokerApi } from '@/service/api/VeltaBrokerApi';
import { isRecord, textOf } from '@/service/utils/unknownValues';

import { type BrokerAccount, rememberBrokerLogo } from './brokers';
import { toHoldingsRead } from './discoveryCards';
import { toBriefInfo, toBrokerAccount, toCatalogEntry } from './records';
import { trackBroker } from './tracking';
import { confirmedFields, fields, optionalText, requiredRecords, textOrNumber, type WireRecord } from './wireValues';

export interface BrokerAuthPoll {
  /** "pending", "success", "denied" or "error"; any other text means that the person closed the page. */
  status: string;
  /** What this authorisation has linked. */
  accounts: BrokerAccount[];
  defaultAccountId?: string;
  /** The service has given the first of these accounts to the chat in which the link began. */
  chatSwitched: boolean;
}

/**
 * The account that the service uses for one chat, with what the chat has to tell the person about
 * it.
 */
export interface BrokerChatAccount {
  account: BrokerAccount;
  /** The chat's earlier account cannot be used any more. */
  fallback?: { fromAccountId: string; reason: string };
  guideCardShown: boolean;
}

interface AuthStart {
  broker: string;
  entry: string;
  reauth?: boolean;
  popupBlocked?: boolean;
  chatId?: string | null;
}

interface DiscoveriesStart {
  accountIds: string[];
  placement: string;
  retryOf?: string | null;
}

/**
 * Derived from the factory, so a changed method changes the type with it.
 */
export type BrokerService = ReturnType<typeof createBrokerService>;

/** Only chats that the service has named may be sent to it. */
export const isServerChatId = (chatId?: string | null): boolean => /^[0-9a-f]{24}$/i.test(chatId ?? '');

/**
 * Gives undefined for failures without a code in words, such as a network error or a numeric code.
 */
export const brokerErrorCode = (failure: unknown) =>
  isRecord(failure) && typeof failure.code === 'string' ? failure.code : undefined;

/**
 * A reply without the list throws, so it cannot pass for a person without accounts. Single records
 * without an id are dropped, as nothing could refer to them.
 */
const accountsOf = (reply: WireRecord) =>
  requiredRecords(reply, 'accounts')
    .filter(({ account_id }) => textOf(account_id))
    .map(toBrokerAccount);

/**
 * The account is the very point of these replies, so one without it is a failure.
 */
function accountOf({ account }: WireRecord) {
  if (!isRecord(account)) throw new Error('the broker reply has no account');
  return toBrokerAccount(account);
}

const toAuthPoll = (reply: WireRecord): BrokerAuthPoll => ({
  status: textOf(reply.status),
  accounts: accountsOf(reply),
  defaultAccountId: optionalText(reply.default_account_id),
  chatSwitched: reply.chat_switched === true,
});

/** The one door to the broker endpoints. Nothing behind it sees a record as the service sends it. */
export function createBrokerService(api: VeltaBrokerApi, fetchFeedCards: () => Promise<unknown>) {
  return {
    async createEmptyChat(isPro?: boolean) {
      const { data, message } = fields(await api.createEmptyChat(isPro ? { veltaMode: 'pro' } : {}));
      const chatId = textOf(fields(data).chatId);
      // The service's own message is preferred, as it may say why there is no chat.
      if (!chatId) throw new Error(textOf(message) || 'create empty chat failed');
      return chatId;
    },

    async askBriefNow({ chatId, accountId }: { chatId: string; accountId: string }) {
      const action = { action: 'ask', chat_id: chatId, account_id: accountId, placement: 'home_brief' };
      const reply = fields(await api.cardAction('-', action));
      const prompt = textOf(reply.prompt);
      // Without a prompt there is nothing to ask in the chat, so the call fails instead of giving
      // an empty question.
      if (!prompt) throw new Error('card action returned no prompt');
      // The service may answer with another chat than the one sent; the caller must go on with the
      // id returned here.
      return { chatId: textOf(reply.chat_id) || chatId, prompt };
    },

    async catalog() {
      const reply = fields(await api.getCatalog());
      // A missing or unreadable sort value counts as 0, so the values 2, null and 1 come out as
      // null, 1, 2. Filtering makes a new array first, so sorting leaves the reply as it was.
      const brokers = requiredRecords(reply, 'brokers')
        .filter(({ broker_id }) => textOf(broker_id))
        .sort((a, b) => (Number(a.sort) || 0) - (Number(b.sort) || 0))
        .map(toCatalogEntry);
      // Brokers without a linked account get their logo from here, the others also from their
      // account records.
      brokers.forEach(({ id, logoUrl }) => rememberBrokerLogo(id, logoUrl));
      // Undefined means that the service has not said, which differs from a plain false.
      return { everBound: typeof reply.ever_bound === 'boolean' ? reply.ever_bound : undefined, brokers };
    },

    async listAccounts(options?: { sync?: boolean; includePnl?: boolean }) {
      const reply = fields(await api.getAccounts(options));
      return {
        accounts: accountsOf(reply),
        defaultAccountId: optionalText(reply.default_account_id),
        hasReauth: reply.has_reauth === true,
      };
    },

    /** Gives no id when the service has started no job. */
    startSync: async (accountIds?: string[]) => optionalText(confirmedFields(await api.startSync(accountIds)).sync_id),

    async getSync(syncId: string) {
      const reply = fields(await api.getSync(syncId));
      // Any state but "done" counts as still running, so the caller has to set its own limit to
      // the waiting.
      return { done: reply.state === 'done', result: optionalText(reply.result), accounts: accountsOf(reply) };
    },

    async disconnect(accountId: string) {
      // The stricter check rejects a foreign page or a failure code, which would otherwise look
      // like a finished disconnect.
      const { disconnected_account_ids: ids, default_account_id } = confirmedFields(await api.disconnect(accountId));
      // The list may be empty although the disconnect went through, when the service names no ids.
      return {
        accountIds: Array.isArray(ids) ? ids.map(textOf).filter(Boolean) : [],
        defaultAccountId: optionalText(default_account_id),
      };
    },

    async startAuth({ broker, entry, reauth, popupBlocked, chatId }: AuthStart) {
      const start = { broker_id: broker, entry_point: entry, popup_blocked: Boolean(popupBlocked) };
      // Tracked before the request goes out, so starts that fail are counted too. The event and
      // the request share their fields, except that the event says is_reauth and the request
      // reauth.
      trackBroker('broker_auth_start', { ...start, is_reauth: Boolean(reauth) });
      const reply = confirmedFields(
        await api.startAuth({ ...start, reauth: Boolean(reauth), chat_id: chatId ?? null }),
      );
      return { authId: textOrNumber(reply.auth_id), authorizeUrl: textOf(reply.authorize_url) };
    },

    getAuth: async (authId: string) => toAuthPoll(fields(await api.getAuth(authId))),

    // Answers like a poll, because the authorisation may have linked accounts before it was given
    // up.
    abandonAuth: async (authId: string) => toAuthPoll(fields(await api.abandonAuth(authId))),

    async getChatAccount(chatId: string): Promise<BrokerChatAccount> {
      const reply = fields(await api.getChatAccount(chatId));
      const { fallback } = reply;
      // The account is required, while the fallback is there only if the service sends one as a
      // record.
      return {
        account: accountOf(reply),
        fallback: isRecord(fallback)
          ? { fromAccountId: textOf(fallback.from_account_id), reason: textOf(fallback.reason) }
          : undefined,
        guideCardShown: reply.guide_card_shown === true,
      };
    },

    // Both the account and the default come back, since choosing for a chat can move the default
    // as well.
    async setChatAccount(chatId: string, accountId: string, trigger: string) {
      const reply = confirmedFields(await api.setChatAccount(chatId, accountId, trigger));
      return { account: accountOf(reply), defaultAccountId: optionalText(reply.default_account_id) };
    },

    setDefaultAccount: async (accountId: string, trigger: string) =>
      accountOf(confirmedFields(await api.setDefaultAccount(accountId, trigger))),

    async startDiscoveries(chatId: string, { accountIds, placement, retryOf }: DiscoveriesStart) {
      // The optional id goes out as null rather than being left away.
      const start = { account_ids: accountIds, placement, retry_of: retryOf ?? null };
      return requiredRecords(fields(await api.startDiscoveries(chatId, start)), 'discoveries').map(toHoldingsRead);
    },

    // A failure code rejects here, so that a failed read does not pass for the end of the reading.
    getDiscovery: async (discoveryId: string) => toHoldingsRead(confirmedFields(await api.getDiscovery(discoveryId))),

    async getBrief() {
      // The function passed in decides whether a failed feed rejects; here the reply is only taken
      // apart.
      const { brief, data } = fields(await fetchFeedCards());
      return toBriefInfo(brief, data);
    },

    async setBriefAccount(accountId: string) {
      const { effective, brief } = confirmedFields(await api.setBriefAccount(accountId));
      // This reply is read without cards, so the brief has an empty list even when it is ready,
      // and the cards need a read of their own.
      return { effective: textOf(effective), brief: toBriefInfo(brief, []) };
    },

    async getPromo(placement: string) {
      const promos = requiredRecords(fields(await api.getPromos(placement)), 'promos');
      // The first promo marked to be shown wins; undefined means that there is none.
      return optionalText(promos.find(({ show }) => show === true)?.promo_key);
    },

    dismissPromo: async (promoKey: string, action: string) => void (await api.dismissPromo(promoKey, action)),
  };
}
