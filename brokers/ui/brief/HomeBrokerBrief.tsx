import { useState } from 'react';
import { View } from 'react-native';

import type { RegisterHomeRefresh } from '@/home/autoRefresh';
import type { AskFromDailyCard } from '@/home/daily/DailyCardPage';
import { DailyCardShell } from '@/home/daily/DailyCardShell';
import type { FeedCard } from '@/home/daily/feedCards';
import { HomeDailyCards } from '@/home/daily/HomeDailyCards';
import { useAuthStore } from '@/session/authStore';

import { showBriefSwitcher } from '../../core/accountRules';
import { useBrokerAccounts } from '../../core/accounts';
import { findAccount } from '../../core/brokers';
import { briefAccountName } from '../../core/labels';
import { feedCardTrackKind, trackBroker, trackBrokerCta, trackBrokerOfAccount } from '../../core/tracking';
import { useEntryImpression } from '../atoms/impressions';
import { Spinner } from '../atoms/Spinner';
import { useBrokerChatStore } from '../brokerChatStore';
import { brokerViews } from '../brokerViews';
import { BriefHeader, ReadyNotes } from './BriefHeader';
import { useBrief } from './useBrief';

interface HomeBrokerBriefProps {
  /** Tells whether a chat was started with the prompt. */
  onAskVelta: (prompt: string) => Promise<boolean>;
  onRegisterRefresh?: RegisterHomeRefresh;
}

function reportWhy(card: FeedCard, accountId?: string) {
  const broker_id = trackBrokerOfAccount(accountId);
  trackBrokerCta('app_home', 'btn_diag_why', { broker_id });
  const card_kind = feedCardTrackKind(card);
  trackBroker('diag_card_action', { broker_id, card_kind, action: 'why', placement: 'home_brief' });
}

/** Promises the account to the chat that is about to start. If none starts, an ordinary chat must not get it. */
async function startChatOn(accountId: string | undefined, start: () => Promise<boolean>) {
  const { nextChat: before, setNextChat } = useBrokerChatStore.getState();
  const promised = { accountId };
  setNextChat(promised);
  if ((await start()) === false && useBrokerChatStore.getState().nextChat === promised) setNextChat(before);
}

export function BriefCard({ onAskVelta, onRegisterRefresh }: HomeBrokerBriefProps) {
  const accounts = useBrokerAccounts();
  const { brief, chosenId, choose, registerCardsReload } = useBrief(onRegisterRefresh);
  // Unset until the sheet is first wanted: its code is not needed before.
  const [isSwitcherOpen, setSwitcherOpen] = useState<boolean>();
  useEntryImpression('home_brief', { brief_state: brief?.state }, brief !== undefined);

  const accountId = brief?.account_id;
  const account = findAccount(accounts, accountId);
  const isUnbound = brief?.state === 'unbound';
  const canSwitch = brief !== undefined && !isUnbound && showBriefSwitcher(accounts);

  function openSwitcher() {
    trackBrokerCta('app_home', 'btn_brief_account');
    setSwitcherOpen(true);
  }

  const ask: AskFromDailyCard = (prompt, { source, card }) => {
    if (source === 'why') reportWhy(card, accountId);
    return startChatOn(accountId, () => onAskVelta(prompt));
  };

  const selectedId = chosenId ?? brief?.next_account_id ?? accountId;
  const selected = canSwitch ? findAccount(accounts, selectedId) : undefined;
  const header = <BriefHeader isUnbound={isUnbound} selected={selected} onSwitch={openSwitcher} />;
  return (
    <View testID="holdings-brief">
      {brief?.state === 'ready' ? (
        <HomeDailyCards
          onAskVelta={ask}
          onRegisterRefresh={registerCardsReload}
          header={
            <>
              {header}
              <ReadyNotes
                account={account}
                sourceName={briefAccountName(brief, account)}
                next={findAccount(accounts, brief.next_account_id)}
              />
            </>
          }
        />
      ) : (
        <>
          {header}
          <DailyCardShell>
            {brief ? <brokerViews.BriefBody brief={brief} account={account} /> : <Spinner />}
          </DailyCardShell>
        </>
      )}
      {canSwitch && isSwitcherOpen !== undefined && (
        <brokerViews.BriefSwitcher
          brief={brief}
          selectedId={selectedId}
          onChoose={choose}
          visible={isSwitcherOpen}
          onClose={() => setSwitcherOpen(false)}
        />
      )}
    </View>
  );
}

/** The brief on the person's holdings; a guest gets the plain daily cards. */
export function HomeBrokerBrief(props: HomeBrokerBriefProps) {
  const isSignedIn = useAuthStore((state) => Boolean(state.token));
  const userId = useAuthStore((state) => state.userId);
  return isSignedIn ? <BriefCard key={userId} {...props} /> : <HomeDailyCards {...props} />;
}
