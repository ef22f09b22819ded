/*
 * Serves the list of brokers and accounts, their sync and removal, and the choice of account for
 * chats, the brief and the default. The signed handlers start from `holderOf(call)` and change
 * that holder in place, so the next call sees the choice. Where the body names an account,
 * `usableAccount` throws the 404 or 409 reply, and the lines after it can count on an active
 * account.
 */
import { textFor } from '../../language';
import { failure } from '../../replies';
import type { ServiceParts } from '../../serviceParts';
import {
  accountsAt,
  briefOf,
  BROKER_NAMES,
  callingHolder,
  capabilityOf,
  findAccount,
  isActive,
  removeBroker,
  usableAccount,
} from './brokerData';

function logo(broker: string) {
  // Steps of 205 degrees keep neighbours in the list well apart: the first broker gets 265, the
  // second 470 - 360 = 110, the third 315. An unknown broker has index -1, which gives 60, and its
  // logo has no letter.
  const hue = (265 + Object.keys(BROKER_NAMES).indexOf(broker) * 205) % 360;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" viewBox="0 0 24 24">
<rect width="24" height="24" fill="hsl(${hue} 58% 46%)"/>
<text x="12" y="16.6" text-anchor="middle" font-family="sans-serif" font-size="13" font-weight="700" fill="#fff">${BROKER_NAMES[broker]?.[0] ?? ''}</text>
</svg>`;
}

/** The accounts at brokers, and which of them chats and the brief use. The replies have no envelope. */
export function brokerAccounts({ routes, state }: ServiceParts) {
  const holderOf = callingHolder(state);

  // The ending is cut off to get the broker's id; the reply is SVG even when the name ends in
  // `.png`.
  routes.open('GET /rurivud/brokers/:file', ({ params }) => ({
    headers: { 'content-type': 'image/svg+xml' },
    body: logo((params.file ?? '').replace(/\.png$/, '')),
  }));

  routes.signed('GET /velta/accounts/catalog', (call) => {
    const holder = holderOf(call);
    const brokers = Object.entries(BROKER_NAMES).map(([broker_id, name], sort) => ({
      broker_id,
      name,
      logo_url: '',
      capability: capabilityOf(broker_id),
      auth_flow: 'oauth',
      bound: accountsAt(holder, broker_id).length > 0,
      sort,
    }));
    return { body: { ever_bound: holder.everBound, brokers } };
  });

  routes.signed('GET /velta/accounts', (call) => {
    const { accounts, defaultId } = holderOf(call);
    // Spread over an account, the undefined values hide its own, and JSON leaves such keys out.
    // The fields are therefore absent, not null.
    const left = call.query.get('include_pnl') === 'true' ? {} : { day_pnl: undefined, day_pnl_ratio: undefined };
    return {
      body: {
        accounts: accounts.map((account) => ({ ...account, ...left })),
        default_account_id: defaultId,
        has_reauth: !accounts.every(isActive),
      },
    };
  });

  routes.signed('POST /velta/accounts/sync', (call) => {
    // Accounts that need a new sign-in are passed over and keep their old sync time.
    for (const account of holderOf(call).accounts.filter(isActive)) {
      Object.assign(account, { sync_state: 'ok', synced_at: new Date().toISOString() });
    }
    return { body: { sync_id: 'sync-1' } };
  });

  // The sync has been done within the POST, so any id is answered as finished.
  routes.signed('GET /velta/accounts/sync/:syncId', (call) => ({
    body: { state: 'done', result: 'success', accounts: holderOf(call).accounts },
  }));

  routes.signed('DELETE /velta/accounts/:accountId', (call) => {
    const holder = holderOf(call);
    const account = findAccount(holder, call.params.accountId);
    if (!account) return failure(404, `There is no account ${call.params.accountId}`, 'ACCOUNT_NOT_FOUND');
    // Removing one account removes all that its broker has, hence the list of ids. The default is
    // read afterwards, because `removeBroker` may have moved it to the paper account.
    const ids = removeBroker(holder, account.broker_id).map(({ account_id }) => account_id);
    return { body: { disconnected_account_ids: ids, default_account_id: holder.defaultId } };
  });

  routes.signed('PUT /velta/accounts/default', (call) => {
    const holder = holderOf(call);
    const account = usableAccount(holder, call.body.account_id);
    holder.defaultId = account.account_id;
    return { body: { account } };
  });

  routes.signed('GET /velta/chats/:chatId/account', (call) => {
    const holder = holderOf(call);
    const { chatId = '' } = call.params;
    const wantedId = holder.chatAccounts.get(chatId) ?? holder.defaultId;
    const wanted = findAccount(holder, wantedId);
    // The paper account starts active and `removeBroker` spares it, so the search has something to
    // find.
    const account = isActive(wanted) ? wanted : holder.accounts.find(isActive)!;
    // The answer is pinned to the chat. A fallback is so reported once: the next call finds the
    // replacement as the wanted account, and a later change of the default does not move this
    // chat.
    holder.chatAccounts.set(chatId, account.account_id);
    const fallback = { from_account_id: wantedId, reason: wanted ? 'needs_reauth' : 'disconnected' };
    return { body: { account, fallback: account === wanted ? null : fallback, guide_card_shown: false } };
  });

  routes.signed('PUT /velta/chats/:chatId/account', (call) => {
    const holder = holderOf(call);
    const account = usableAccount(holder, call.body.account_id);
    holder.chatAccounts.set(call.params.chatId ?? '', account.account_id);
    // A choice made in one chat becomes the default too; chats with an account of their own keep
    // it.
    holder.defaultId = account.account_id;
    return { body: { account, default_account_id: holder.defaultId } };
  });

  routes.signed('PUT /velta/home/brief/account', (call) => {
    const holder = holderOf(call);
    const { account_id } = usableAccount(holder, call.body.account_id);
    const before = briefOf(holder);
    // A brief that is ready for one account stays for today, and another account waits in
    // `nextAccountId`. If the brief is still pending, or the same account is chosen again, the
    // choice holds today and clears a waiting switch.
    const isTomorrow = before?.state === 'ready' && before.account?.account_id !== account_id;
    holder.brief.nextAccountId = isTomorrow ? account_id : '';
    if (!isTomorrow) holder.brief.accountId = account_id;
    return { body: { effective: isTomorrow ? 'tomorrow' : 'today', brief: briefOf(holder) } };
  });

  routes.signed('POST /velta/cards/:cardId/actions', (call) => {
    const holder = holderOf(call);
    const { account_id, broker_name: name } = usableAccount(holder, call.body.account_id);
    // Ties the chat to the account but, unlike the chat's own PUT, leaves the default alone.
    holder.chatAccounts.set(String(call.body.chat_id), account_id);
    const prompt = textFor(call.headers, {
      en: `Analyze the holdings of my ${name} account.`,
      zh: `分析我的 ${name} 账户持仓。`,
      zhHant: `分析我的 ${name} 帳戶持倉。`,
    });
    return { body: { prompt, chat_id: call.body.chat_id } };
  });
}
