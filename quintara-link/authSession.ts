import type { router } from 'expo-router';

import type { AppLocale } from '@/i18n/appLocale';

import type { QuintaraAuthReturnTo } from './oauthCallback';

/** How the person came to connect an account. */
export interface BindFlowSeed {
  entryPoint: string;
  cardType: string;
  bindFlowId?: string;
}

export type QuintaraAuthSessionResult =
  | { type: 'success' | 'dismiss' | 'delegated' }
  | { type: 'cancelled'; cancelType?: 'quintara_deny' | 'close_button' | 'gesture' }
  | { type: 'error'; message: string; reason?: string };

/** Nobody can connect an account yet, so every attempt counts as given up. */
export const openQuintaraAuthSession = async (
  _locale: AppLocale,
  _returnTo: QuintaraAuthReturnTo,
  _router?: typeof router,
  _seed?: BindFlowSeed,
): Promise<QuintaraAuthSessionResult> => ({ type: 'cancelled' });
