import { useRouter } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { ScrollView } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import {
  trackAccountChipClick,
  trackAccountPanelClick,
  trackAccountPanelView,
  trackQuintaraBindCardClick,
} from '@/analytics/cardTrackers';
import { useCurrentPageId } from '@/analytics/currentPage';
import { createBindFlowId, resolveAccountState } from '@/analytics/flowIds';
import { useLocaleStore } from '@/i18n/localeStore';
import { useTranslation } from '@/i18n/useTranslation';
import { useToast } from '@/service/toast/ToastProvider';
import { useAuthStore } from '@/session/authStore';
import { useIsDarkMode } from '@/shell/ui-kit/theme';

import { openQuintaraAuthSession } from '../authSession';
import type { BindFlowSeed } from '../bindFlows';
import { useQuintaraBindStore } from '../bindStore';
import { QuintaraBindModal } from '../dialogs/QuintaraBindModal';
import { QuintaraUnbindModal } from '../dialogs/QuintaraUnbindModal';
import { QuintaraAccountCard } from '../QuintaraAccountCard';
import type { QuintaraAuthReturnTo } from '../returnTarget';
import { TradingAccountPicker } from '../TradingAccountPicker';
import { useQuintaraSwitchAccount } from '../useQuintaraSwitchAccount';
import { chipLabelKey, chipStateOf } from './chipState';
import { EntryChip, EntryChipPlaceholder } from './EntryChip';
import { QuintaraAccountSheet } from './QuintaraAccountSheet';
import { CHIP_PLACEMENT, useChipImpression } from './useChipImpression';

const RETURN_TO: QuintaraAuthReturnTo = { source: 'chat' };
const CHIP_FLOW: BindFlowSeed = { entryPoint: 'input_account_chip', cardType: 'input_entry' };
const PANEL_CARD_TYPE = 'input_entry_panel';

type PanelAction = Parameters<typeof trackAccountPanelClick>[0]['action'];

/** The chip above a guest's composer: it shows the link, and leads to linking, switching and unlinking. */
export function QuintaraAccountEntry() {
  const { t } = useTranslation('profile');
  const toast = useToast();
  const router = useRouter();
  const locale = useLocaleStore((state) => state.locale);
  const isLoggedIn = useAuthStore((state) => Boolean(state.token));
  const pageId = useCurrentPageId();
  const insets = useSafeAreaInsets();
  const isDark = useIsDarkMode();
  const { status, accountType, statusFailed, hydrated, paperEnabled, ensureHydrated } = useQuintaraBindStore();

  const [sheetShown, setSheetShown] = useState(false);
  const [bindShown, setBindShown] = useState(false);
  const [unbindShown, setUnbindShown] = useState(false);
  const [flow, setFlow] = useState(CHIP_FLOW);
  /** Two windows never stand over each other: a dialog waits until the sheet has gone. */
  const afterSheet = useRef<'bind' | 'unbind'>(undefined);

  const reauthorize = () =>
    void openQuintaraAuthSession(locale, RETURN_TO, router, {
      entryPoint: 'switch_fallback',
      cardType: PANEL_CARD_TYPE,
    });
  const { switching, switchTo, confirmAndSwitch, confirmModal } = useQuintaraSwitchAccount({
    entry: 'account_entry',
    onNeedAuth: reauthorize,
  });

  useEffect(() => void ensureHydrated(), [ensureHydrated]);

  const chipState = chipStateOf({ status, accountType, paperEnabled });
  const labelKey = chipLabelKey(chipState ?? 'unbound', paperEnabled);
  const accountState = resolveAccountState({ isLoggedIn, status, accountType, statusFailed });
  useChipImpression(chipState && hydrated ? accountState : undefined, labelKey);
  if (!chipState) return <EntryChipPlaceholder />;

  const report = { account_state: accountState, page_id: pageId ?? undefined };
  const reportPanel = (action: PanelAction) => trackAccountPanelClick({ ...report, action });

  function onPressChip() {
    const click = { ...report, placement: CHIP_PLACEMENT };
    if (chipState !== 'unbound') {
      trackAccountChipClick({ ...click, click_result: 'open_account_panel' });
      trackAccountPanelView(report);
      setSheetShown(true);
      return;
    }
    const bindFlowId = createBindFlowId();
    setFlow({ ...CHIP_FLOW, bindFlowId });
    trackAccountChipClick({ ...click, click_result: 'open_bind_guide', bind_flow_id: bindFlowId });
    trackQuintaraBindCardClick({ card_type: CHIP_FLOW.cardType });
    setBindShown(true);
  }

  function onPressPanelBind() {
    reportPanel('enable_trading');
    trackQuintaraBindCardClick({ card_type: PANEL_CARD_TYPE });
    setFlow({ ...CHIP_FLOW, cardType: PANEL_CARD_TYPE, bindFlowId: createBindFlowId() });
    afterSheet.current = 'bind';
    setSheetShown(false);
  }

  function onPressPanelDisconnect() {
    reportPanel('revoke');
    afterSheet.current = 'unbind';
    setSheetShown(false);
  }

  function onSheetClosed() {
    if (afterSheet.current === 'bind') setBindShown(true);
    if (afterSheet.current === 'unbind') setUnbindShown(true);
    afterSheet.current = undefined;
  }

  return (
    <>
      <EntryChip state={chipState} label={t(labelKey)} isDark={isDark} onPress={onPressChip} />
      <QuintaraAccountSheet
        visible={sheetShown}
        onClose={() => {
          reportPanel('close');
          setSheetShown(false);
        }}
        onClosed={onSheetClosed}
        title={t('velta_quintara_entry_sheet_title')}
        closeLabel={t('velta_quintara_entry_close')}
        showOtherBroker={!paperEnabled}
        otherBrokerLabel={t('velta_quintara_entry_other_broker')}
        comingSoonLabel={t('velta_quintara_entry_coming_soon')}
        onPressOtherBroker={() => reportPanel('other_broker')}
        isDark={isDark}
        bottomInset={insets.bottom}
        overlay={confirmModal}
      >
        {/* As wide as the sheet, or it would cut off the cards' shadows. */}
        <ScrollView showsVerticalScrollIndicator={false} className="-mx-5" contentContainerClassName="px-5">
          {paperEnabled ? (
            <TradingAccountPicker
              busy={switching}
              onPick={(kind) => {
                reportPanel('switch');
                void switchTo(kind === 'live');
              }}
              onPressLink={onPressPanelBind}
              onPressDisconnect={onPressPanelDisconnect}
            />
          ) : (
            <QuintaraAccountCard
              isSwitching={switching}
              onPressBind={onPressPanelBind}
              onPressUnbind={onPressPanelDisconnect}
              onPressSwitch={() => {
                reportPanel('switch');
                confirmAndSwitch();
              }}
            />
          )}
        </ScrollView>
      </QuintaraAccountSheet>
      <QuintaraBindModal
        visible={bindShown}
        onClose={() => setBindShown(false)}
        returnTo={RETURN_TO}
        flow={flow}
        onBindSuccess={() => toast.show(t('velta_settings_quintara_bind_success'))}
        onError={() => toast.show(t('velta_settings_quintara_bind_failed'))}
      />
      <QuintaraUnbindModal
        visible={unbindShown}
        onClose={() => setUnbindShown(false)}
        title={paperEnabled ? t('velta_account_picker_disconnect_title') : undefined}
        body={paperEnabled ? t('velta_account_picker_disconnect_body') : undefined}
        onUnbindSuccess={() => toast.show(t('velta_settings_quintara_unbind_success'))}
        onError={(text) => toast.show(text)}
      />
    </>
  );
}
