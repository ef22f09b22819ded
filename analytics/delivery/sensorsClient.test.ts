import { recordReports } from '../testClient';
import {
  log2sensors,
  sensorsFlushNative,
  sensorsLoginNative,
  sensorsProfileSetOnceNative,
  setAnalyticsClient,
} from './sensorsClient';

test("the client's own properties win over the sender's", () => {
  const { events } = recordReports();
  log2sensors('a', { client: 'web', src_bs_id: 1, isH5: true, other: 'x' });
  log2sensors('b');
  const ownProperties = { client: 'derized_uzivar', src_bs_id: 2, isH5: false };
  expect(events).toEqual([
    ['a', { ...ownProperties, other: 'x' }],
    ['b', ownProperties],
  ]);
});

test('a client without set-once gets a plain set', () => {
  const { profile, client } = recordReports();
  delete client.setProfileOnce;
  sensorsProfileSetOnceNative({ invitation_code: 'AB12' });
  expect(profile).toEqual([{ invitation_code: 'AB12' }]);
});

test('neither a failing client nor a missing one reaches the caller', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation(() => {});
  const { client } = recordReports();
  client.track = () => {
    throw new Error('broken');
  };
  client.flush = () => Promise.reject(new Error('offline'));
  log2sensors('a');
  sensorsFlushNative();
  await Promise.resolve();
  expect(warn.mock.calls.map(([message]) => message)).toEqual(['[sensors] track failed', '[sensors] flush failed']);

  setAnalyticsClient(null);
  log2sensors('a');
  sensorsLoginNative('42');
  expect(warn).toHaveBeenCalledTimes(2);
  warn.mockRestore();
});
