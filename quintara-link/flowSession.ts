import type { router } from 'expo-router';

import type { AppLocale } from '@/i18n/appLocale';

import type { QuintaraFlowTarget } from './appLinks';

export type QuintaraH5SessionResult =
  { type: 'completed'; target: string } | { type: 'cancelled' } | { type: 'error'; message: string };

/** The hosted pages cannot be shown yet, so every visit counts as given up. */
export const openQuintaraH5Session = async (_visit: {
  target: QuintaraFlowTarget;
  locale: AppLocale;
  router?: typeof router;
  extra?: Record<string, string>;
}): Promise<QuintaraH5SessionResult> => ({ type: 'cancelled' });
