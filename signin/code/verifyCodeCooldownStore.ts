/*
 * Remembers in memory which account was last sent a code and when. No timer runs here: each
 * question works out the remaining time from sentAt, so the answer is right even after the app was
 * away.
 */
import { create } from 'zustand';

import type { CaptchaType } from '@/service/api/enums';
import { remainingMs } from '@/service/utils/isWithin';
import { registerLogoutStep } from '@/session/logoutSteps';

import { LOGIN_RESEND_COOLDOWN_SECONDS } from '../tokens';

interface VerifyCodeCooldownState {
  accountType: CaptchaType | null;
  identity: string | null;
  /** Milliseconds since 1970. */
  sentAt: number | null;
  markSent: (accountType: CaptchaType, identity: string) => void;
  /** Whole seconds until the same person may get another code. */
  getRemainingSeconds: (accountType: CaptchaType, identity: string) => number;
  isInCooldown: (accountType: CaptchaType, identity: string) => boolean;
  clear: () => void;
}

const NOTHING_SENT = { accountType: null, identity: null, sentAt: null };

/** The last code that was sent, to whichever account. All sign-in screens share it. */
export const useVerifyCodeCooldownStore = create<VerifyCodeCooldownState>()((set, get) => ({
  ...NOTHING_SENT,
  // Replaces the earlier record, so the wait of an account marked before ends at once.
  markSent: (accountType, identity) => set({ accountType, identity, sentAt: Date.now() }),
  getRemainingSeconds: (accountType, identity) => {
    const last = get();
    // Zero means no wait, both when nothing was sent and when the last code went to another
    // account.
    if (last.sentAt === null || last.accountType !== accountType || last.identity !== identity) return 0;
    // Rounded up, so that 1 ms left still counts as 1 second and isInCooldown stays true until the
    // very end.
    return Math.ceil(remainingMs(last.sentAt, LOGIN_RESEND_COOLDOWN_SECONDS * 1000) / 1000);
  },
  isInCooldown: (accountType, identity) => get().getRemainingSeconds(accountType, identity) > 0,
  clear: () => set(NOTHING_SENT),
}));

// Registered when this module is first loaded.
registerLogoutStep('codeCooldown', () => useVerifyCodeCooldownStore.getState().clear());
