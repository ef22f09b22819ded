import { act, fireEvent, render, screen, within } from '@testing-library/react-native';
import { Modal } from 'react-native';

import { muteConsole } from '@/service/testConsole';
import { playService } from '@/service/testService';
import { useAuthStore } from '@/session/authStore';
import { resetSessionOnLogout } from '@/session/logoutSteps';

import { OnPhone } from '../testPhone';
import { isPrivacyPolicyAgreed, requestPrivacyPolicyConsent } from './consentStore';
import { PrivacyPolicyConsentHost } from './PrivacyPolicyConsentHost';

function agree() {
  fireEvent(
    screen.UNSAFE_getByType(Modal).find(({ props }) => 'onLoadEnd' in props),
    'loadEnd',
  );
  for (const box of screen.getAllByRole('checkbox')) fireEvent.press(box);
  fireEvent.press(screen.getByRole('button', { name: 'Agree and Continue' }));
}

test('neither a consent that was not saved nor a closed sheet counts as agreeing', async () => {
  muteConsole();
  playService(
    () => ({ message: 'Not saved' }),
    () => 500,
  );
  useAuthStore.setState({ userId: '42', token: 'token-42' });
  const answered = jest.fn();
  void requestPrivacyPolicyConsent().then(answered);
  render(<PrivacyPolicyConsentHost />, { wrapper: OnPhone });

  agree();
  await screen.findByText('Not saved');
  expect(within(screen.UNSAFE_getByType(Modal)).getByText('Not saved')).toBeTruthy();
  expect(answered).not.toHaveBeenCalled();

  await act(async () => fireEvent.press(screen.getByTestId('consent-backdrop', { includeHiddenElements: true })));
  expect(answered.mock.calls).toEqual([[false]]);
  expect(isPrivacyPolicyAgreed()).toBe(false);
});

test('a consent that is saved late does not answer for the next person', async () => {
  let saved = () => {};
  const saving = new Promise<object>((resolve) => (saved = () => resolve({ code: 200 })));
  playService(() => saving);
  useAuthStore.setState({ userId: '42', token: 'token-42' });
  void requestPrivacyPolicyConsent();
  render(<PrivacyPolicyConsentHost />, { wrapper: OnPhone });
  agree();

  act(() => {
    resetSessionOnLogout('42');
    useAuthStore.setState({ userId: '7', token: 'token-7' });
  });
  const answered = jest.fn();
  await act(async () => void requestPrivacyPolicyConsent().then(answered));
  await act(async () => {
    saved();
    await new Promise(setImmediate);
  });
  expect(answered).not.toHaveBeenCalled();
  expect(screen.getByRole('button', { name: 'Agree and Continue' })).toBeTruthy();
});
