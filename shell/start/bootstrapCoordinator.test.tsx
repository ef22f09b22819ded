import { renderHook, waitFor } from '@testing-library/react-native';

import { playAppState } from '@/platform/testAppState';
import { secureItems } from '@/platform/testSecureStore';
import { getOrCreateDeviceId } from '@/service/deviceId';
import { muteConsole } from '@/service/testConsole';
import { answerCalls } from '@/service/testService';
import { useAuthStore } from '@/session/authStore';
import { TOKEN_REFRESH_AFTER_MS } from '@/session/tokenRefresh';

import { useBootstrapCoordinator } from './bootstrapCoordinator';

test('a token that has grown old in the background is renewed when the person comes back', async () => {
  muteConsole();
  const changeState = playAppState();
  const calls = answerCalls({ 'PUT /account/api/token': { data: { token: 'new-token' } } });
  await getOrCreateDeviceId();
  await useAuthStore.getState().setAuth('42', 'token-42');
  useAuthStore.setState({ hydrated: true });
  renderHook(useBootstrapCoordinator);
  await waitFor(() => expect(calls).toContain('GET /configuration/api/settings'));

  changeState('background');
  secureItems.set('velta_native_token_issued_at', String(Date.now() - TOKEN_REFRESH_AFTER_MS));
  expect(useAuthStore.getState().token).toBe('token-42');
  changeState('active');
  await waitFor(() => expect(useAuthStore.getState().token).toBe('new-token'));
});
