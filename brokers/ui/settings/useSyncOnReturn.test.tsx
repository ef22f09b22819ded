import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import { act, renderHook } from '@testing-library/react-native';

import { playAppState } from '@/platform/testAppState';
import { useAuthStore } from '@/session/authStore';

import { playBrokers } from '../../core/testBrokers';
import { useSyncOnReturn } from './useSyncOnReturn';

test('the figures are read anew when the person returns, and when the network does', async () => {
  useAuthStore.setState({ userId: '1' });
  const moveApp = playAppState();
  const service = playBrokers();
  renderHook(useSyncOnReturn);
  const syncs = async () => {
    await act(async () => {});
    return service.sent('POST /accounts/sync').length;
  };
  moveApp('background');
  moveApp('active');
  expect(await syncs()).toBe(1);
  for (const isConnected of [false, true]) {
    const state = { isConnected, isInternetReachable: isConnected } as NetInfoState;
    jest.mocked(NetInfo.addEventListener).mock.calls.forEach(([listen]) => listen(state));
  }
  expect(await syncs()).toBe(2);
});
