import type { ReactNode } from 'react';

interface QuintaraAccountSwitch {
  /** Asks first. */
  confirmAndSwitch: () => void;
  switchTo: (live: boolean) => void;
  switching: boolean;
  /** To be drawn by the screen. */
  confirmModal: ReactNode;
}

// Without a connected account there is nothing to switch.
const AT_REST: QuintaraAccountSwitch = {
  confirmAndSwitch: () => {},
  switchTo: () => {},
  switching: false,
  confirmModal: null,
};

/** Changes between the live and the paper account. */
export const useQuintaraSwitchAccount = (_options: {
  entry?: 'settings' | 'account_entry' | 'chat_card';
  /** No account is connected after all. */
  onNeedAuth?: () => void;
}): QuintaraAccountSwitch => AT_REST;
