/*
 * Runs the real start-up wiring against a played service and counts the account lists it asks for.
 * The first test walks through one sign-in after another, so its steps depend on their order. The
 * second checks how a failed feed is told from an empty one.
 */
import './startUp';

import { useLocaleStore } from '@/i18n/localeStore';
import { useQuintaraBindStore } from '@/quintara-link/bindStore';
import { playService } from '@/service/testService';
import { useAuthStore } from '@/session/authStore';

import { brokerApi } from './slots';
import { useBrokerStore } from './store';
import { listOf, PAPER } from './testBrokers';

test('the list follows sign-in, language and the Quintara link, and belongs to one person', async () => {
  jest.useFakeTimers();
  let lists = 0;
  playService(({ path }) => {
    if (path === '/velta/accounts') lists += 1;
    return { code: 200, brokers: [], ...listOf(PAPER) };
  });
  // Counts the lists that one change causes. The count starts at 0 each time, and 100 ms of fake
  // time let the replies arrive.
  const listsAfter = async (change: () => void) => {
    lists = 0;
    change();
    await jest.advanceTimersByTimeAsync(100);
    return lists;
  };
  const { getState } = useBrokerStore;

  expect(await listsAfter(() => useAuthStore.setState({ userId: '1', token: 'a' }))).toBe(1);
  // The first link status only sets the point of comparison, so it asks for no list.
  expect(await listsAfter(() => useQuintaraBindStore.setState({ status: 'unbound' }))).toBe(0);
  expect(await listsAfter(() => useQuintaraBindStore.setState({ status: 'bound', accountType: 'live' }))).toBe(1);
  expect(await listsAfter(() => useLocaleStore.setState({ locale: 'zh-Hans' }))).toBe(1);
  // The list was read again after the language change, and the paper account took its new name
  // from that.
  expect(getState().accounts[0]?.name).toBe('模拟账户');

  getState().setHideAmounts(false);
  // Without a token neither the sign-out nor the link reset may ask for a list.
  expect(await listsAfter(() => useAuthStore.setState({ userId: null, token: null }))).toBe(0);
  expect(await listsAfter(() => useQuintaraBindStore.getState().reset())).toBe(0);
  useAuthStore.setState({ userId: '1', token: 'b' });
  // The same person is back: accounts and choice are still there, but the list counts as old until
  // it is read again. This is checked before a reply can arrive.
  expect(getState()).toMatchObject({ accounts: [{}], hideAmounts: false, loaded: true, listed: false });
  useAuthStore.setState({ userId: '2', token: 'c' });
  // Another user id clears the personal fields at once, before the new list.
  expect(getState()).toMatchObject({ accounts: [], hideAmounts: undefined, loaded: false });
  await jest.advanceTimersByTimeAsync(100);
});

test('a feed that has failed is no brief without cards', async () => {
  playService(() => ({ code: 500, message: 'Down' }));
  await expect(brokerApi().getBrief()).rejects.toThrow('500');
  // The same failure code passes when cards came with it.
  playService(() => ({ code: 500, data: [{ title: 'News' }] }));
  expect(await brokerApi().getBrief()).toMatchObject({ state: 'ready', card: { title: 'News' } });
});
