/*
 * Follows flows from their start to the one report of their result, and checks what becomes of
 * records that earlier runs left on the device. The module's state outlives the single test, so
 * the flows use different ids, and only one test looks for orphans, as that search runs once in a
 * process.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';

import { recordReports } from '@/analytics/testClient';

import {
  beginActiveBindFlow,
  onBindFlowResult,
  reportBindFlowSessionResult,
  reportBindPageLoad,
  reportOrphanedBindFlow,
} from './bindFlows';
import type { QuintaraAuthSessionResult } from './oauthWebViewSession';
import { settle, startWithLink } from './testLink';

const KEY = '@velta_native/quintara_bind_flows_v1';
const HOUR = 3_600_000;

/**
 * The age is in milliseconds before now; a negative one puts the start in the future.
 */
const record = (bindFlowId: string, age = 0) => ({
  bindFlowId,
  entryPoint: 'chat_card',
  isReauth: false,
  startedAt: Date.now() - age,
});
const begin = (id: string) => beginActiveBindFlow({ ...record(id), cardType: 'card', openMethod: 'in_app_webview' });

// Each row holds the session's result, the properties expected in the report and the outcome for
// the listener. In the fifth, 'odd' is no known reason, so the message decides: 'Timeout: Expired'
// fits two patterns, and the one for expiry comes first.
test.each<[QuintaraAuthSessionResult, object, string]>([
  [{ type: 'success' }, { status: 'success', account_type: 'live' }, 'success'],
  [{ type: 'cancelled', cancelType: 'close_button' }, { status: 'cancel', cancel_type: 'close_button' }, 'closed'],
  [{ type: 'cancelled', cancelType: 'quintara_deny' }, { status: 'cancel' }, 'denied'],
  [{ type: 'error', message: 'No', reason: 'denied' }, { fail_reason: 'denied', fail_message_raw: 'No' }, 'denied'],
  [{ type: 'error', message: 'Timeout: Expired', reason: 'odd' }, { fail_reason: 'token_expired' }, 'error'],
  [{ type: 'error', message: ' AUTH_REQUEST_TOKEN_FAILED ' }, { fail_reason: 'status_failed' }, 'error'],
])('a flow that ends with %j is reported once', async (result, properties, outcome) => {
  startWithLink({ status: 'bound' });
  const { events } = recordReports();
  // Gives each row its own id; a repeated one would be dropped as already reported.
  const id = JSON.stringify(result);
  // Throws on purpose: neither the caller nor the report may suffer from it.
  const listener = jest.fn(() => {
    throw new Error('a broken listener');
  });
  onBindFlowResult(listener);
  begin(id);
  reportBindPageLoad({ status: 'fail', reason: '500' });
  reportBindPageLoad({ status: 'success' });
  reportBindFlowSessionResult(result);
  reportBindFlowSessionResult({ type: 'success' });
  // Only the page load has left by now, as the result waits until its record is marked in storage.
  expect([listener.mock.calls, events.length]).toEqual([[[outcome, id]], 1]);

  await settle();
  expect(events).toMatchObject([
    ['velta_quintara_bind_page_load', { load_status: 'fail', fail_reason: '500' }],
    ['qv_bind_result', { bind_flow_id: id, ...properties }],
  ]);
  // The last record is gone, and the storage key with it.
  expect(await AsyncStorage.getItem(KEY)).toBeNull();
});

test('the record is marked, and still there, when its result leaves', async () => {
  const { client } = recordReports();
  let storedThen: Promise<string | null> | undefined;
  // Reads the storage at the very moment the result is tracked, to catch the record between
  // marking and removal.
  client.track = () => void (storedThen = AsyncStorage.getItem(KEY));
  // A stored list is not a set of records and must not keep the new flow from being saved.
  await AsyncStorage.setItem(KEY, '[]');
  begin('marked');
  reportBindFlowSessionResult({ type: 'success' });
  await settle();
  expect(JSON.parse((await storedThen) ?? '')).toMatchObject({ marked: { reported: true } });
});

test('of the flows that earlier runs left, the open ones of the last day are reported once', async () => {
  const { events } = recordReports();
  // Only 'young' qualifies: the others are over a day old, start in the future, were already
  // reported, lie under a foreign id or hold nothing.
  const left = {
    young: record('young', 23 * HOUR),
    old: record('old', 25 * HOUR),
    future: record('future', -HOUR),
    sent: { ...record('sent'), reported: true },
    misfiled: record('other'),
    empty: null,
  };
  await AsyncStorage.setItem(KEY, JSON.stringify(left));
  begin('running');
  // The second call finds the search already begun and returns, so one report leaves and not two.
  await Promise.all([reportOrphanedBindFlow(), reportOrphanedBindFlow()]);
  expect(events).toMatchObject([
    ['qv_bind_result', { bind_flow_id: 'young', status: 'cancel', fail_reason: 'user_dismiss' }],
  ]);
  expect(Object.keys(JSON.parse((await AsyncStorage.getItem(KEY)) ?? ''))).toEqual(['running']);
});
