/*
 * Checks the wait between codes against a fake clock, how exactly an account must match, and that
 * signing out clears it.
 */
import { CaptchaType } from '@/service/api/enums';
import { resetSessionOnLogout } from '@/session/logoutSteps';

import { useVerifyCodeCooldownStore } from './verifyCodeCooldownStore';

const { markSent, getRemainingSeconds, isInCooldown } = useVerifyCodeCooldownStore.getState();
const { email, phone } = CaptchaType;

test('the same account waits a minute for its next code, another one does not', () => {
  jest.useFakeTimers();
  markSent(email, 'ann@example.com');
  // The steps add up to 999, 1000, 58,999, 59,000, 59,999 and 60,000 ms. With 59,001 ms left the
  // answer is still 60, and 0 comes only at the full minute.
  const remaining = [999, 1, 57_999, 1, 999, 1].map((ms) => {
    jest.advanceTimersByTime(ms);
    return getRemainingSeconds(email, 'ann@example.com');
  });
  expect(remaining).toEqual([60, 59, 2, 1, 1, 0]);
  expect(isInCooldown(email, 'ann@example.com')).toBe(false);

  markSent(email, 'ann@example.com');
  // Identities are compared letter by letter, including case.
  expect(isInCooldown(email, 'Ann@example.com')).toBe(false);
  expect(isInCooldown(phone, 'ann@example.com')).toBe(false);
  markSent(phone, '00861380000');
  // The store holds one account, so marking the phone has displaced the email.
  expect(isInCooldown(email, 'ann@example.com')).toBe(false);
});

test('a sign-out ends the wait', () => {
  markSent(email, 'ann@example.com');
  resetSessionOnLogout('42');
  expect(isInCooldown(email, 'ann@example.com')).toBe(false);
});
