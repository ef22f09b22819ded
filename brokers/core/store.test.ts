/*
 * Tests the broker store against a played service, mostly where replies come late, fail or cross
 * each other. Answers are set by method and path and can be swapped during a test, and the
 * requests sent and events reported are looked up by name. Time is faked, so waits of seconds or a
 * minute pass at once and pending replies need a wait to arrive. Several tests rest on one rule: a
 * late reply must not undo what the person has chosen since.
 */
import { changeBrokerUser } from './brokerUser';
import { brokerApi, configureBrokerSettings } from './slots';
import { configureBrokerStorage } from './storage';
import { useBrokerStore, waitForBrokerAccount } from './store';
import { account, accountRecord, CHAT, inTurn, late, listOf, PAPER, playBrokers } from './testBrokers';

const { getState, setState } = useBrokerStore;
const ids = () => getState().accounts.map(({ account_id }) => account_id);
const wait = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
const LIST = 'GET /accounts';
const SET_CHAT = `PUT /chats/${CHAT}/account`;

beforeEach(() => jest.useFakeTimers());
// Loads and syncs may leave timers behind, which must not fire in the next test.
afterEach(() => jest.clearAllTimers());

test("callers share a load, which keeps today's results and syncs new accounts once", async () => {
  // The null stands for a broken record, which has to be dropped without failing the list.
  const accounts = [accountRecord('webull:1', { sync_state: 'never' }), null];
  const service = playBrokers({ [LIST]: { accounts } });
  setState({ accounts: [account('webull:1', { day_pnl: '3' })] });
  // Both calls start before a reply can come, so they must share one request.
  await Promise.all([getState().load(), getState().load()]);
  expect(service.sent(LIST)).toHaveLength(1);
  await wait(10_000);
  await getState().load();
  // The new record was given no result for today, so the 3 comes from the account that was there
  // before.
  expect(getState()).toMatchObject({ accounts: [{ day_pnl: '3' }], listed: true, catalog: null });
  // The account is still marked as never synced in the second list, yet no second sync starts.
  expect(service.sent('POST /accounts/sync')).toHaveLength(1);

  // A reply without accounts is a failure, not an empty list: the account stays, and the list no
  // longer counts as belonging to the present state.
  service.answers[LIST] = {};
  await expect(getState().load()).rejects.toThrow();
  expect(getState()).toMatchObject({ accounts: [{}], loaded: true, listed: false });
});

test('a sync that never ends is partial after 15 seconds, also for whoever joined it', async () => {
  // The job answers "running" for good, so only the time limit can end it.
  const service = playBrokers({
    'POST /accounts/sync': { sync_id: 's' },
    'GET /accounts/sync/s': { state: 'running', accounts: [] },
    [LIST]: listOf(PAPER),
  });
  const syncs = [getState().sync('auto'), getState().sync('pull')];
  await wait(15_000);
  await Promise.all(syncs);
  // Sixteen polls serve both calls; if the second polled on its own there would be twice as many.
  expect(service.sent('GET /accounts/sync/s')).toHaveLength(16);
  // One shared sync still gives two reports, each with the trigger of its own caller.
  expect(service.reported('accounts_sync')).toMatchObject([
    { trigger: 'auto', result: 'partial' },
    { trigger: 'pull', result: 'partial' },
  ]);

  // A poll that fails ends the sync with an error, unlike one that merely takes too long.
  service.answers['GET /accounts/sync/s'] = () => Promise.reject(new Error('away'));
  await expect(getState().sync('auto')).rejects.toThrow('away');
  // The two reports from before hold places 0 and 1, so this failure is the third. The syncing
  // flag must be off again even then.
  expect([getState().syncing, service.reported('accounts_sync')[2]?.result]).toEqual([false, 'fail']);
});

test('disconnected accounts stay away, though the service goes on listing them', async () => {
  // The delete reply is empty and names no accounts, and the list goes on naming both.
  const service = playBrokers({ [LIST]: listOf('webull:1', 'webull:2', PAPER), 'DELETE /accounts/webull%3A2': {} });
  await getState().load();
  setState({ chatAccounts: { a: 'webull:1', b: PAPER } });
  // One account is revoked, but both of the same broker go, and the caller is told their ids.
  expect(await getState().revoke('webull:2')).toEqual(['webull:1', 'webull:2']);
  await wait(60_000);
  // After a minute and four lists in all, the two accounts have not come back. Chat a has lost its
  // choice with the account, while chat b keeps the paper account.
  expect([ids(), getState().chatAccounts, service.sent(LIST).length]).toEqual([[PAPER], { b: PAPER }, 4]);
  // One event covers the broker with its two accounts, not one for each.
  expect(service.reported('broker_disconnect')).toMatchObject([{ was_active: true, bound_count: 2 }]);
  expect(service.reported('chat_account_switch')).toMatchObject([{ to_account: PAPER, trigger: 'fallback' }]);
});

test.each([
  ["a network's sign-in page", '<html>Sign in to the Wi-Fi</html>'],
  ['a failure code', { code: 500, account: accountRecord(PAPER) }],
  ['a failure code in words', { code: 'BROKER_UNAVAILABLE', message: 'away', data: null }],
])('%s confirms no change, and ends no reading', async (_name, reply) => {
  // The same bad reply is given to three changes and one read.
  const answer = () => reply;
  playBrokers({
    [LIST]: listOf('webull:1', PAPER),
    'DELETE /accounts/webull%3A1': answer,
    'PUT /home/brief/account': answer,
    'PUT /accounts/default': answer,
    'GET /discoveries/d1': answer,
  });
  await getState().load();
  await expect(getState().revoke('webull:1')).rejects.toThrow('the broker reply');
  // The account must stay on screen, as nothing has confirmed that it is gone.
  expect(ids()).toEqual(['webull:1', PAPER]);
  await expect(brokerApi().setBriefAccount('webull:1')).rejects.toThrow('the broker reply');
  await expect(brokerApi().setDefaultAccount(PAPER, 'panel')).rejects.toThrow('the broker reply');
  // A rejection keeps the caller from taking the bad reply for a finished discovery.
  await expect(brokerApi().getDiscovery('d1')).rejects.toThrow('the broker reply');
});

// Valid JSON of the wrong shape: the first two are no records, and the third is one whose ids are
// no list.
test.each(['null', '[1]', '{"ids":7}'])('each expiry is reported once, also with %s stored', async (stored) => {
  // Writing replaces the parameter itself, so later reads find what the code has stored.
  configureBrokerStorage({ getItem: async () => stored, setItem: async (_key, text) => (stored = text) });
  const expired = { accounts: [accountRecord('webull:1', { status: 'needs_reauth' })] };
  // Expired, expired, active, expired: the first and the fourth list give a report. The second is
  // a repeat, and the third makes the account forgotten, so that its next expiry counts.
  const service = playBrokers({ [LIST]: inTurn(expired, expired, listOf('webull:1'), expired) });
  // The refreshes start together, so the comparisons have to wait for one another, or two could
  // report the same expiry.
  await Promise.all([1, 2, 3, 4].map(() => getState().refresh()));
  await wait();
  expect(service.reported('broker_auth_expired')).toHaveLength(2);
});

test('the paper account does not pass for a linked Quintara account', async () => {
  const service = playBrokers({ [LIST]: listOf(PAPER) });
  const found = waitForBrokerAccount('quintara');
  await wait(5000);
  // Six lists in five seconds without a Quintara account end the wait with undefined, not with the
  // paper account.
  expect([await found, service.sent(LIST).length]).toEqual([undefined, 6]);
});

test('a refused choice is taken back, and no other with it', async () => {
  const reply = late();
  playBrokers({ [SET_CHAT]: reply.answer, 'PUT /accounts/default': { account: accountRecord('ibkr:1') } });
  setState({ defaultAccountId: PAPER });
  // The choice shows before the service has answered, for the chat and for the default.
  const refused = getState().setChatAccount(CHAT, 'webull:1', 'panel');
  // The draft id is none that the service has named, so this choice goes out as the default.
  await getState().setChatAccount('draft-1', 'ibkr:1', 'panel');
  reply.fail('no');
  await expect(refused).rejects.toBe('no');
  // The refusal takes back the chat's own entry. The default stays at ibkr:1, because a later
  // choice has set it.
  expect([getState().chatAccounts, getState().defaultAccountId]).toEqual([{ 'draft-1': 'ibkr:1' }, 'ibkr:1']);

  await expect(getState().setChatAccount(CHAT, 'webull:1', 'panel')).rejects.toBe('no');
  // Here no other choice came in between, so the default goes back to what it was before the
  // refused one.
  expect(getState().defaultAccountId).toBe('ibkr:1');
});

test('choices reach the service one after the other, and an earlier reply changes nothing any more', async () => {
  const reply = late();
  const service = playBrokers({ 'PUT /accounts/default': reply.answer });
  setState({ defaultAccountId: PAPER });
  const first = getState().setDefaultAccount('webull:1', 'panel');
  const second = getState().setDefaultAccount('ibkr:1', 'panel');
  await wait();
  // The second choice waits, although it was made at once; sent side by side, the service might
  // end with the first.
  expect(service.sent('PUT /accounts/default')).toHaveLength(1);
  // Swapped before the first one fails, so that the waiting second choice gets a good answer.
  service.answers['PUT /accounts/default'] = { account: accountRecord('ibkr:1') };
  reply.fail('no');
  await expect(first).rejects.toBe('no');
  await second;
  expect(service.sent('PUT /accounts/default')).toMatchObject([{ account_id: 'webull:1' }, { account_id: 'ibkr:1' }]);
  // The failure of the first must not bring back the paper account over the newer choice.
  expect(getState().defaultAccountId).toBe('ibkr:1');
});

test('a list that is read beside a choice that hangs leaves the choice alone', async () => {
  // The answer for the default never comes, so the choice stays open during the whole test.
  playBrokers({ [LIST]: listOf(PAPER, 'webull:1'), 'PUT /accounts/default': late().answer });
  setState({ defaultAccountId: PAPER });
  void getState().setDefaultAccount('webull:1', 'panel');
  void getState().refresh();
  await wait(6000);
  // The new accounts are taken from the list, while the default stays as chosen and remains marked
  // as doubtful.
  expect([ids(), getState().defaultAccountId, getState().listInDoubt]).toEqual([[PAPER, 'webull:1'], 'webull:1', true]);
});

// The columns are the default chosen meanwhile, the failure if there is one, and whether the
// default has to be sent again.
test.each([
  ['when the reply comes', 'ibkr:1', undefined, true],
  ['when it is lost', 'ibkr:1', 'away', true],
  ['without a call when both are the same', 'webull:1', 'away', false],
  ['without a call after a refusal', 'ibkr:1', { code: 'ACCOUNT_NEEDS_REAUTH' }, false],
])(
  "a named chat takes its draft's account and leaves the default as the person has it by then, %s",
  async (_when, chosen, failure, isSentBack) => {
    const reply = late();
    const service = playBrokers({ [SET_CHAT]: reply.answer });
    setState({ defaultAccountId: PAPER });
    // The draft takes an account of its own without moving the default.
    await getState().setChatAccount('draft-1', 'webull:1', 'pop', { keepDefault: true });
    // The chat has got its real id, so the draft's account moves over and is sent to the service,
    // whose reply still hangs.
    getState().adoptChat('draft-1', CHAT);
    // The person changes the default during that wait; from here on this value has to win.
    setState({ defaultAccountId: chosen });
    // The good reply names webull:1 as the default, which must not replace the choice made since.
    if (failure) reply.fail(failure);
    else reply.give({ account: accountRecord('webull:1'), default_account_id: 'webull:1' });
    await wait();
    expect(getState()).toMatchObject({ chatAccounts: { [CHAT]: 'webull:1' }, defaultAccountId: chosen });
    // Setting a chat's account may have moved the default at the service, so the person's own is
    // sent back. That also holds for a lost reply, whose effect is unknown. It is not needed when
    // both are the same or when a coded refusal shows that nothing was changed.
    const sentBack = isSentBack ? [{ account_id: chosen, trigger: 'pop' }] : [];
    expect(service.sent('PUT /accounts/default')).toEqual(sentBack);
  },
);

test("a choice wins over the chat's account that was being read", async () => {
  const reply = late();
  playBrokers({ [`GET /chats/${CHAT}/account`]: reply.answer, [SET_CHAT]: { account: accountRecord(PAPER) } });
  const read = getState().loadChatAccount(CHAT);
  await getState().setChatAccount(CHAT, PAPER, 'panel');
  reply.give({ account: accountRecord('webull:1') });
  // The overtaken read gives null, so its caller can tell that it brought nothing to use.
  expect([await read, getState().chatAccounts[CHAT]]).toEqual([null, PAPER]);
});

test('a press on the eye wins over a setting that was being read', async () => {
  // The service says false, so the true at the end can only come from the press.
  playBrokers();
  configureBrokerSettings({ get: async () => 'false', set: async () => {} });
  const read = getState().loadHideAmounts();
  getState().setHideAmounts(true);
  await read;
  expect(getState().hideAmounts).toBe(true);
});

test('hidden amounts stay hidden after a restart, though the service has not taken the choice', async () => {
  playBrokers();
  const saved: string[] = [];
  let isAway = true;
  // Fails until the service is back, and from then on notes what it was given.
  const set = async (_key: string, value: string) => {
    if (isAway) throw new Error('away');
    saved.push(value);
  };
  configureBrokerSettings({ get: async () => 'false', set });
  getState().setHideAmounts(true);
  await wait();
  // The press stays on screen, and the flag tells that the service does not have it.
  expect(getState().isEyeUnsaved).toBe(true);

  // Stands in for a restart: the store is cleared, but the note in local storage remains.
  changeBrokerUser();
  isAway = false;
  await getState().loadHideAmounts();
  await wait();
  // Loading has found the note, shown it and sent it once more, this time with success.
  expect([getState().hideAmounts, saved]).toEqual([true, ['true']]);
  changeBrokerUser();
  await getState().loadHideAmounts();
  // The note was emptied after that save, so the service's own setting counts again, and here it
  // still says false.
  expect(getState().hideAmounts).toBe(false);
});

test('replies for the person before change nothing', async () => {
  const reply = late();
  // These requests share one late reply, so a single call later answers them together.
  const asked = [LIST, 'POST /accounts/sync', SET_CHAT, `GET /chats/${CHAT}/account`];
  const service = playBrokers(Object.fromEntries(asked.map((name) => [name, reply.answer])));
  // The setting hangs on the same reply, which covers the eye and the promo as well.
  configureBrokerSettings({ get: () => reply.answer().then(() => 'false'), set: async () => {} });
  const { load, refresh, sync, setChatAccount, loadChatAccount, loadHideAmounts, loadPromo } = getState();
  const work = [
    load(),
    refresh(),
    sync('auto'),
    setChatAccount(CHAT, 'webull:1', 'panel'),
    loadChatAccount(CHAT),
    loadHideAmounts(),
    loadPromo(),
  ];

  changeBrokerUser();
  // The new person's list gets its own answer at once, while the old requests still hang.
  service.answers[LIST] = listOf(PAPER);
  await load();
  const fresh = getState();
  reply.give({ ...listOf('webull:1'), account: accountRecord('webull:1'), sync_id: 's' });
  await Promise.all(work);
  // Compares the object itself: even a write of equal values would give a new state and fail here.
  expect(getState()).toBe(fresh);
  expect(fresh).toMatchObject({ accounts: [{ broker: 'paper' }], syncing: false, hideAmounts: undefined });
});
