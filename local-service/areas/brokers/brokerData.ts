/*
 * Keeps a holder for each user, with the accounts, the default, the choices of chats and the state
 * of the brief, and offers the lookups and changes that other modules build on. `callingHolder`
 * yields a function that finds the caller's holder, creates it if need be, and brings it into line
 * with the link state before giving it out. Holders are live objects: whoever gets one changes the
 * stored data. Account ids have the form `broker:name`, and the text before the colon decides the
 * broker.
 */
import { failure, Refused } from '../../replies';
import type { Call } from '../../router';
import type { ServiceState, StartValue } from '../../serviceState';
import { accountData, callingUser, PRO_USER, startUser } from '../accounts';
import { quintaraLinkData, quintaraLinkOf } from './quintaraLink';

export const BROKER_NAMES: Record<string, string> = {
  quintara: 'Quintara',
  robinhood: 'Robinhood',
  ibkr: 'IBKR',
  webull: 'Webull',
  moomoo: 'Moomoo',
  public: 'Public',
  alpaca: 'Alpaca',
};

/**
 * Marks the built-in account, which `accountsAt` leaves out and which becomes the default when
 * nothing else is left.
 */
const PAPER_ID = 'quintara:paper';
const QUINTARA_ID = 'quintara:live';

export const capabilityOf = (broker: string) => (broker === 'quintara' ? 'trade' : 'read');

/**
 * Fills in a whole account from its id: `webull:1` gives the broker id `webull` and the name
 * listed for it. A broker missing from the list is named by its id.
 */
function ordinaryAccount(account_id: string) {
  const [broker_id = ''] = account_id.split(':');
  return {
    account_id,
    broker_id,
    broker_name: BROKER_NAMES[broker_id] ?? broker_id,
    nickname: '',
    account_no_masked: '****1234',
    kind: 'live',
    status: 'active',
    capability: capabilityOf(broker_id),
    currency: 'USD',
    total_equity: '12345.60',
    day_pnl: '12.30',
    day_pnl_ratio: '0.001',
    synced_at: new Date().toISOString(),
    connected_at: new Date().toISOString(),
    logo_url: '',
    sync_state: 'ok',
    can_disconnect: true,
  };
}

export type Account = ReturnType<typeof ordinaryAccount>;
type StartAccount = Pick<Account, 'account_id'> & Partial<Account>;

/**
 * Given fields win over the ordinary ones, so start data needs to name only what differs.
 */
const newAccount = (fields: StartAccount): Account => ({ ...ordinaryAccount(fields.account_id), ...fields });

/** The start data `brokers`. */
interface StartBrokers {
  /** Beside the built-in paper account; the first one is the default. */
  accounts: StartAccount[];
  /** Whether today's brief has been made. */
  briefReady: boolean;
  /** What a reading of holdings answers, poll by poll: "reading" or "slow", and last "ok", "cash_only" or "fail". */
  reading: string[];
}

const NO_BROKERS: StartBrokers = { accounts: [], briefReady: false, reading: ['reading', 'ok'] };

const PRO_ACCOUNTS: StartAccount[] = [
  { account_id: 'robinhood:1', account_no_masked: '****7781', total_equity: '48210.55', day_pnl: '362.18' },
  {
    account_id: 'ibkr:1',
    nickname: 'Retirement',
    account_no_masked: '****0452',
    total_equity: '131904.20',
    day_pnl: '-518.40',
  },
  { account_id: 'moomoo:1', account_no_masked: '****9310', currency: 'HKD', status: 'needs_reauth' },
];

/**
 * Its id starts with the same broker as the live trading account, so the two are told apart by
 * `account_id` or `kind`, not by `broker_id`.
 */
const PAPER_ACCOUNT: StartAccount = {
  account_id: PAPER_ID,
  kind: 'paper',
  account_no_masked: '',
  total_equity: '100000.00',
  day_pnl: '0',
  can_disconnect: false,
};

/**
 * The paper account is put last, and `addAccount` relies on that. The first account of the start
 * data is the default; without any, the paper account is, and `everBound` is false. The empty ids
 * of the brief match no account.
 */
function newHolder({ accounts, briefReady, reading }: StartBrokers) {
  return {
    accounts: [...accounts, PAPER_ACCOUNT].map(newAccount),
    everBound: accounts.length > 0,
    defaultId: accounts[0]?.account_id ?? PAPER_ID,
    chatAccounts: new Map<string, string>(),
    brief: { ready: briefReady, accountId: '', nextAccountId: '' },
    reading,
  };
}

/** What one user has at the brokers. */
export type Holder = ReturnType<typeof newHolder>;

const brokerData = (start: StartValue) =>
  new Map([
    [startUser(start).userId, newHolder(start('brokers', NO_BROKERS))],
    [PRO_USER.userId, newHolder({ ...NO_BROKERS, accounts: PRO_ACCOUNTS, briefReady: true })],
  ]);

/**
 * The id may come straight from a request body. A value that is no text equals no id and gives
 * undefined.
 */
export const findAccount = ({ accounts }: Holder, accountId: unknown) =>
  accounts.find(({ account_id }) => account_id === accountId);

/** The account that the chat uses, or would use. */
export const chatAccount = (holder: Holder, chatId = '') =>
  findAccount(holder, holder.chatAccounts.get(chatId) ?? holder.defaultId);

/**
 * Takes undefined as well, so a result of `findAccount` can be passed in directly, and narrows the
 * type when true.
 */
export const isActive = (account?: Account): account is Account => account?.status === 'active';

/**
 * Gives an existing, active account or throws: 404 for an unknown id, 409 for one that needs a new
 * sign-in. Callers need no check of their own.
 */
export function usableAccount(holder: Holder, accountId: unknown): Account {
  const account = findAccount(holder, accountId);
  if (!account) throw new Refused(failure(404, `There is no account ${accountId}`, 'ACCOUNT_NOT_FOUND'));
  if (!isActive(account)) throw new Refused(failure(409, 'The access has expired', 'ACCOUNT_NEEDS_REAUTH'));
  return account;
}

/**
 * Without the paper account, an empty result means that the broker is not linked.
 */
export const accountsAt = ({ accounts }: Holder, broker: string) =>
  accounts.filter(({ account_id, broker_id }) => broker_id === broker && account_id !== PAPER_ID);

export function addAccount(holder: Holder, account_id: string) {
  // The paper account stays last.
  holder.accounts.splice(-1, 0, newAccount({ account_id }));
  // Stays true after a later removal, which is how `briefOf` tells "unbound" from never linked.
  holder.everBound = true;
}

export function removeBroker(holder: Holder, broker: string): Account[] {
  const removed = accountsAt(holder, broker);
  // This assigns a new array, so a list taken from the holder earlier still shows the removed
  // accounts.
  holder.accounts = holder.accounts.filter((account) => !removed.includes(account));
  // Choices of chats are left as they are; such a chat then finds no account under its id and can
  // report it as disconnected.
  if (!findAccount(holder, holder.defaultId)) holder.defaultId = PAPER_ID;
  return removed;
}

/** Gives the holder who makes a call. A Quintara account is listed for as long as the link to Quintara stands. */
export function callingHolder(state: ServiceState) {
  const users = state.part(accountData);
  const holders = state.part(brokerData);
  const links = state.part(quintaraLinkData);
  return ({ headers }: Call): Holder => {
    const { userId } = callingUser(users(), headers);
    // A user without start data, such as one just registered, gets a holder with the paper account
    // alone. It is stored below, so that changes last.
    const holder = holders().get(userId) ?? newHolder(NO_BROKERS);
    holders().set(userId, holder);
    // Runs at each call, so a link made or ended elsewhere shows with the next one. Repeating it
    // changes nothing: removal finds no account, and adding happens only while the id is absent.
    // The added account does not become the default.
    if (!quintaraLinkOf(links(), userId).linked) removeBroker(holder, 'quintara');
    else if (!findAccount(holder, QUINTARA_ID)) addAccount(holder, QUINTARA_ID);
    return holder;
  };
}

/** Nothing for somebody who has never linked a broker: they get the plain daily cards. */
export function briefOf(holder: Holder) {
  const { accounts, brief, everBound } = holder;
  if (!everBound) return undefined;
  const live = accounts.filter(({ kind }) => kind === 'live');
  // If the chosen account is gone or none was chosen, the first live one takes its place. The
  // paper account comes in only when it was chosen.
  const account = findAccount(holder, brief.accountId) ?? live[0];
  if (!account) return { state: 'unbound' };
  const progress = brief.ready ? 'ready' : 'pending';
  // Expired access outweighs the progress: a ready brief whose account is not active is given as
  // "expired". The list of expired brokers covers all live accounts, not just the one of the
  // brief.
  return {
    state: isActive(account) ? progress : 'expired',
    account,
    pending_switch: findAccount(holder, brief.nextAccountId) && { account_id: brief.nextAccountId },
    schedule: { time: '08:30' },
    expired_brokers: live
      .filter(({ status }) => status !== 'active')
      .map(({ broker_id, broker_name }) => ({ broker_id, name: broker_name })),
  };
}
