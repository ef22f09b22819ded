import { orderPanelAccounts } from './accountRules';
import { availableBrokers, guideBindPlan, orderAccountsForList } from './brokers';
import { toCatalogEntry } from './records';
import { resolveAccount } from './state';
import { account, PAPER } from './testBrokers';

const accounts = ['webull:1', PAPER, 'ibkr:1', 'webull:2'].map((id) => account(id));
const expired = account('webull:1', { status: 'needs_reauth' });
const catalog = [
  { broker_id: 'webull', auth_flow: 'oauth', bound: true },
  { broker_id: 'ibkr', auth_flow: 'form' },
].map(toCatalogEntry);

test.each([
  ['webull:2', ['webull:2', 'webull:1', 'ibkr:1', PAPER], ['webull:2', 'webull:1', 'ibkr:1', PAPER]],
  [PAPER, [PAPER, 'webull:1', 'webull:2', 'ibkr:1'], ['webull:1', 'ibkr:1', 'webull:2', PAPER]],
  ['gone:1', ['webull:1', 'webull:2', 'ibkr:1', PAPER], ['webull:1', 'ibkr:1', 'webull:2', PAPER]],
])('with %s as the current account, list and sheet have their orders', (current, inList, inSheet) => {
  expect(orderAccountsForList(accounts, current).map(({ account_id }) => account_id)).toEqual(inList);
  expect(orderPanelAccounts(accounts, current)).toEqual(inSheet);
});

test('an expired account is used only when there is no other', () => {
  const lists = [[account(PAPER), expired, account('ibkr:1')], [expired, account(PAPER)], [expired]];
  expect(lists.map((list) => resolveAccount(list, 'webull:1')?.account_id)).toEqual(['ibkr:1', PAPER, 'webull:1']);
});

test('only brokers that can be linked are offered', () => {
  expect(availableBrokers(catalog).map(({ id }) => id)).toEqual(['ibkr']);
  expect(availableBrokers(null, ['webull'])).toHaveLength(6);
  expect(guideBindPlan('webull', catalog, [expired])).toMatchObject({ kind: 'auth', reauth: true });
  expect([guideBindPlan('webull', catalog, accounts), guideBindPlan('ibkr', catalog, [])]).toEqual([
    { kind: 'panel' },
    { kind: 'panel' },
  ]);
});
