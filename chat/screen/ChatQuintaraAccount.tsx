import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';

import { trackQuintaraBindCardClick, trackQuintaraBindCardExposure } from '@/analytics/cardTrackers';
import { QuintaraAccountProvider } from '@/chat/text/MarkdownMessage';
import { useQuintaraBindStore } from '@/quintara-link/bindStore';
import { QUINTARA_BRAND_LOGO_URI } from '@/quintara-link/brandLogo';
import { TradingAccountPicker } from '@/quintara-link/TradingAccountPicker';
import { useQuintaraSwitchAccount } from '@/quintara-link/useQuintaraSwitchAccount';

interface ChatQuintaraAccountProps {
  /** Under which the chat is reported. */
  chatKey?: string;
  /** An account switch has found that none is connected. */
  onNeedAuth: () => void;
  children: ReactNode;
}

const TEXTS = {
  bind: {
    bindTitle: 'velta_settings_quintara_bind_card_title',
    bindDescription: 'velta_settings_quintara_bind_card_description',
    bindAction: 'velta_settings_quintara_bind_card_action',
  },
  /** Where a paper account is there already, only the live one is missing. */
  link: {
    bindTitle: 'velta_account_picker_link_title',
    bindDescription: 'velta_account_picker_link_desc',
    bindAction: 'velta_account_picker_link_action',
  },
} as const;

/** Lets answers show the person's brokerage account, or the offer to connect one. */
export function ChatQuintaraAccount({ chatKey, onNeedAuth, children }: ChatQuintaraAccountProps) {
  const { t } = useTranslation('profile');
  const account = useQuintaraBindStore();
  const { hydrated, status, accountType, paperEnabled, qvId } = account;
  const { confirmAndSwitch, switchTo, switching, confirmModal } = useQuintaraSwitchAccount({
    entry: 'chat_card',
    onNeedAuth,
  });

  const report = { card_type: 'chat_card', chat_id: chatKey };
  const texts = TEXTS[paperEnabled ? 'link' : 'bind'];
  const switchText = accountType === 'paper' ? 'switch_to_live' : 'switch_to_paper';
  return (
    <QuintaraAccountProvider
      value={{
        ensureHydrated: account.ensureHydrated,
        bindCardExposable: hydrated && status === 'unbound' && !account.statusFailed,
        onBindCardExposure: () => trackQuintaraBindCardExposure(report),
        onBindCardClick: () => trackQuintaraBindCardClick(report),
        card: {
          status: hydrated ? status : 'loading',
          accountType,
          displayName: account.displayName,
          avatarUrl: account.avatarUrl,
          qvIdLabel: qvId ? t('velta_settings_quintara_qv_id', { id: qvId }) : undefined,
          brandLogoUri: QUINTARA_BRAND_LOGO_URI,
          labels: {
            boundLabel: t('velta_settings_quintara_bound_label'),
            unbind: t('velta_settings_quintara_unbind_action'),
            live: t('velta_settings_quintara_account_live'),
            paper: t('velta_settings_quintara_account_paper'),
            switchAccount: t(`velta_settings_quintara_account_${switchText}`),
            bindTitle: t(texts.bindTitle),
            bindDescription: t(texts.bindDescription),
            bindAction: t(texts.bindAction),
            bindProvider: paperEnabled ? undefined : t('velta_settings_quintara_bind_card_provider'),
          },
          onPressSwitch: confirmAndSwitch,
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
