import { useCallback, useEffect, useRef, useState } from 'react';

import type { HomeRefresher, RegisterHomeRefresh } from '@/home/autoRefresh';
import { useRegisteredRefresh } from '@/home/useHomeAutoRefresh';

import { accountChanges } from '../../core/accountDoubts';
import { briefAccounts } from '../../core/accountRules';
import { briefCardsChanged, type BriefInfo } from '../../core/records';
import { brokerApi } from '../../core/slots';
import type { BrokerFields } from '../../core/state';
import { useBrokerStore } from '../../core/store';

const PLAIN_DAILY_CARDS: BriefInfo = { state: 'ready' };

const accountsKeyOf = ({ accounts }: BrokerFields) =>
  briefAccounts(accounts)
    .all.map(({ account_id, status }) => account_id + status)
    .join(',');

const fetchBrief = async () => brokerApi().getBrief();

/** The brief, read again whenever the accounts change. The daily cards under it hand in their own reload. */
export function useBrief(onRegisterRefresh?: RegisterHomeRefresh) {
  const [brief, setBrief] = useState<BriefInfo>();
  // The choice of an account stands until a brief that knows of it has been read.
  const [chosenId, choose] = useState<string>();
  const shown = useRef<BriefInfo>(undefined);
  const isMounted = useRef(true);
  const reloadCards = useRef<HomeRefresher | null>(null);
  const accountsKey = useBrokerStore(accountsKeyOf);
  const version = useBrokerStore((state) => state.version);

  useEffect(() => {
    isMounted.current = true;
    return () => void (isMounted.current = false);
  }, []);

  const load = useCallback(
    () =>
      accountChanges
        .read(fetchBrief, undefined, { hurries: true })
        .catch(() => undefined)
        .then((read) => {
          if (!isMounted.current) return;
          if (read) choose(undefined);
          const next = read ?? shown.current ?? PLAIN_DAILY_CARDS;
          if (briefCardsChanged(shown.current, next)) void reloadCards.current?.();
          shown.current = next;
          setBrief(next);
        }),
    [],
  );
  useEffect(() => void load(), [load, accountsKey, version]);

  const refresh = useCallback(() => Promise.all([load(), reloadCards.current?.()]), [load]);
  useRegisteredRefresh(refresh, onRegisterRefresh);

  const registerCardsReload = useCallback<RegisterHomeRefresh>((reload) => void (reloadCards.current = reload), []);
  return { brief, chosenId, choose, registerCardsReload };
}
