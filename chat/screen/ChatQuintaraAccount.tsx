import type { ReactNode } from 'react';
import { View } from 'react-native';

import { trackQuintaraBindCardClick, trackQuintaraBindCardExposure } from '@/analytics/cardTrackers';
import { QuintaraAccountProvider } from '@/chat/text/MarkdownMessage';
import { useQuintaraBindStore } from '@/quintara-link/bindStore';
import { TradingAccountPicker } from '@/quintara-link/TradingAccountPicker';
import { useLinkedAccountCard } from '@/quintara-link/useLinkedAccountCard';
import { useQuintaraSwitchAccount } from '@/quintara-link/useQuintaraSwitchAccount';

interface ChatQuintaraAccountProps {
  /** Under which the chat is reported. */
  chatKey?: string;
  /** An account switch has found that none is connected. */
  onNeedAuth: () => void;
  children: ReactNode;
}

/** Lets answers show the person's brokerage account, or the offer to connect one. */
export function ChatQuintaraAccount({ chatKey, onNeedAuth, children }: ChatQuintaraAccountProps) {
  const { hydrated, status, statusFailed, paperEnabled, ensureHydrated } = useQuintaraBindStore();
  const card = useLinkedAccountCard();
  const { confirmAndSwitch, switchTo, switching, confirmModal } = useQuintaraSwitchAccount({
    entry: 'chat_card',
    onNeedAuth,
  });

  const report = { card_type: 'chat_card', chat_id: chatKey };
  return (
    <QuintaraAccountProvider
      value={{
        ensureHydrated,
        bindCardExposable: hydrated && status === 'unbound' && !statusFailed,
        onBindCardExposure: () => trackQuintaraBindCardExposure(report),
        onBindCardClick: () => trackQuintaraBindCardClick(report),
        card: {
          ...card,
          status: hydrated ? status : 'loading',
          onPressSwitch: confirmAndSwitch,
          isSwitching: switching,
        },
        render:
          hydrated && paperEnabled
            ? ({ onActivate }) => (
                <View style={{ marginTop: 6, marginBottom: status === 'bound' ? 14 : 0 }}>
                  <TradingAccountPicker
                    busy={switching}
                    onPick={(kind) => switchTo(kind === 'live')}
                    onPressLink={onActivate}
                  />
                </View>
              )
            : undefined,
      }}
    >
      {confirmModal}
      {children}
    </QuintaraAccountProvider>
  );
}
