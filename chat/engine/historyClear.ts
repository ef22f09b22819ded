import { registerLogoutStep } from '@/session/logoutSteps';

let clearList: (() => void) | undefined;

/** The history list lends its clearing function while it is on screen. Gives the function that takes it back. */
export function registerChatHistoryClear(clear: () => void) {
  clearList = clear;
  return () => {
    if (clearList === clear) clearList = undefined;
  };
}

export const clearChatHistoryCache = () => clearList?.();

registerLogoutStep('historyCache', clearChatHistoryCache);
