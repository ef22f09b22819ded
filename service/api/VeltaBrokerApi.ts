/*
 * Talks to the broker service about linked accounts, sign-ins, syncs, discoveries, cards and
 * promos. Nearly all addresses start at `root`, which the constructor derives from `baseUrl`.
 * Long-running work is split into a call that starts it and one that reads it by id; the class
 * keeps no progress itself, so callers hold the ids and decide when to ask again. Replies are
 * typed `unknown`, so callers must check their shape before use.
 */
import type { AppEnv } from '../appEnv';
import type { ApiEnvelope, ApiRequest, ChatVeltaMode } from '../requestTypes';
import { BaseApi } from './BaseApi';
import { pathSegment } from './pathSegment';

/**
 * No key is optional: without a chat, `chat_id` is passed as null rather than left out. The keys
 * are in the service's spelling because the object is sent as the body unchanged.
 */
interface BrokerAuthStart {
  broker_id: string;
  entry_point: string;
  reauth: boolean;
  popup_blocked: boolean;
  chat_id: string | null;
}

/**
 * `retry_of` must be given too, as null when nothing is being retried.
 */
interface DiscoveryStart {
  account_ids: string[];
  placement: string;
  retry_of: string | null;
}

interface BrokerCardAction {
  action: string;
  chat_id: string;
  account_id: string;
  placement: string;
}

/** The broker service answers with plain JSON objects; only `createEmptyChat` gets an envelope. */
export class VeltaBrokerApi extends BaseApi {
  readonly root: string;

  constructor(env: AppEnv, request: ApiRequest) {
    super(env, request, true);
    // Must follow `super`, which sets `baseUrl`.
    this.root = `${this.baseUrl}/velta`;
  }

  getCatalog() {
    return this.request<unknown>({ method: 'GET', url: `${this.root}/accounts/catalog` });
  }

  /**
   * Both flags are always written out, so `{ includePnl: true }` gives
   * `sync=false&include_pnl=true`.
   */
  getAccounts({ sync = false, includePnl = false }: { sync?: boolean; includePnl?: boolean } = {}) {
    return this.request<unknown>({
      method: 'GET',
      url: `${this.root}/accounts?sync=${Boolean(sync)}&include_pnl=${Boolean(includePnl)}`,
    });
  }

  /**
   * Without an argument the body is `{}`. An empty array is not the same: it is sent as
   * `account_ids: []`.
   */
  startSync(accountIds?: string[]) {
    return this.request<unknown>({
      method: 'POST',
      url: `${this.root}/accounts/sync`,
      data: accountIds ? { account_ids: accountIds } : {},
    });
  }

  /**
   * Methods that put an id into the path are `async`, so an id that `pathSegment` refuses rejects
   * the promise before any request. Keep this when adding one; a plain method would throw at the
   * call instead.
   */
  async getSync(syncId: string) {
    return this.request<unknown>({ method: 'GET', url: `${this.root}/accounts/sync/${pathSegment(syncId)}` });
  }

  /** All accounts of the same broker go together. */
  async disconnect(accountId: string) {
    return this.request<unknown>({ method: 'DELETE', url: `${this.root}/accounts/${pathSegment(accountId)}` });
  }

  startAuth(data: BrokerAuthStart) {
    return this.request<unknown>({ method: 'POST', url: `${this.root}/accounts/auth`, data });
  }

  async getAuth(authId: string) {
    return this.request<unknown>({ method: 'GET', url: `${this.root}/accounts/auth/${pathSegment(authId)}` });
  }

  async abandonAuth(authId: string) {
    return this.request<unknown>({
      method: 'POST',
      url: `${this.root}/accounts/auth/${pathSegment(authId)}/abandon`,
    });
  }

  async getChatAccount(chatId: string) {
    return this.request<unknown>({ method: 'GET', url: `${this.root}/chats/${pathSegment(chatId)}/account` });
  }

  /** `trigger` names what caused the choice, such as "panel" or "pop". */
  async setChatAccount(chatId: string, accountId: string, trigger: string) {
    return this.request<unknown>({
      method: 'PUT',
      url: `${this.root}/chats/${pathSegment(chatId)}/account`,
      data: { account_id: accountId, trigger },
    });
  }

  /**
   * The id travels in the body here, so it needs no path encoding.
   */
  setDefaultAccount(accountId: string, trigger: string) {
    return this.request<unknown>({
      method: 'PUT',
      url: `${this.root}/accounts/default`,
      data: { account_id: accountId, trigger },
    });
  }

  async startDiscoveries(chatId: string, data: DiscoveryStart) {
    return this.request<unknown>({
      method: 'POST',
      url: `${this.root}/chats/${pathSegment(chatId)}/discoveries`,
      data,
    });
  }

  async getDiscovery(discoveryId: string) {
    return this.request<unknown>({ method: 'GET', url: `${this.root}/discoveries/${pathSegment(discoveryId)}` });
  }

  /**
   * Uses `baseUrl`, not `root`, because this address lies outside `/velta`.
   */
  createEmptyChat(data: { veltaMode?: ChatVeltaMode }): Promise<ApiEnvelope<{ chatId?: string } | null>> {
    return this.request({ method: 'POST', url: `${this.baseUrl}/bot/api/chats/empty`, data });
  }

  async cardAction(cardId: string, data: BrokerCardAction) {
    return this.request<unknown>({
      method: 'POST',
      url: `${this.root}/cards/${pathSegment(cardId)}/actions`,
      data,
    });
  }

  setBriefAccount(accountId: string) {
    return this.request<unknown>({
      method: 'PUT',
      url: `${this.root}/home/brief/account`,
      data: { account_id: accountId },
    });
  }

  async getAccount(accountId: string) {
    return this.request<unknown>({ method: 'GET', url: `${this.root}/accounts/${pathSegment(accountId)}` });
  }

  getDefaultAccount() {
    return this.request<unknown>({ method: 'GET', url: `${this.root}/accounts/default` });
  }

  /**
   * A query value, so it is encoded directly; `pathSegment` is for parts of the path.
   */
  getPromos(placement: string) {
    return this.request<unknown>({
      method: 'GET',
      url: `${this.root}/promos?placement=${encodeURIComponent(placement)}`,
    });
  }

  async dismissPromo(promoKey: string, action: string) {
    return this.request<unknown>({
      method: 'POST',
      url: `${this.root}/promos/${pathSegment(promoKey)}/dismiss`,
      data: { action },
    });
  }
}
