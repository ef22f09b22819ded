import { act, fireEvent, render, screen, within } from '@testing-library/react-native';
import { Modal } from 'react-native';

import { muteConsole } from '@/service/testConsole';
import { playService } from '@/service/testService';
import { useAuthStore } from '@/session/authStore';

import { OnPhone } from '../testPhone';
import { isPrivacyPolicyAgreed, requestPrivacyPolicyConsent } from './consentStore';
import { PrivacyPolicyConsentHost } from './PrivacyPolicyConsentHost';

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

  fireEvent(
    screen.UNSAFE_getByType(Modal).find(({ props }) => 'onLoadEnd' in props),
    'loadEnd',
  );
  for (const box of screen.getAllByRole('checkbox')) fireEvent.press(box);
  fireEvent.press(screen.getByRole('button', { name: 'Agree and Continue' }));
  await screen.findByText('Not saved');
  expect(within(screen.UNSAFE_getByType(Modal)).getByText('Not saved')).toBeTruthy();
  expect(answered).not.toHaveBeenCalled();

  await act(async () => fireEvent.press(screen.getByTestId('consent-backdrop', { includeHiddenElements: true })));
  expect(answered.mock.calls).toEqual([[false]]);
  expect(isPrivacyPolicyAgreed()).toBe(false);
});
