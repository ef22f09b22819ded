import { useEffect, useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { QuintaraBindModal } from '@/quintara-link/dialogs/QuintaraBindModal';
import { QuintaraConfirmModal } from '@/quintara-link/dialogs/QuintaraConfirmModal';
import { QuintaraUnbindModal } from '@/quintara-link/dialogs/QuintaraUnbindModal';
import { QuintaraAccountSheet } from '@/quintara-link/entry/QuintaraAccountSheet';
import { useSingleRun } from '@/quintara-link/useSingleRun';
import { showGlobalToast } from '@/service/toast/globalToast';
import { orFind } from '@/service/utils/orFind';
import { watchUser } from '@/session/authStore';

import { watchAccountChoices } from '../core/accountChoice';
import { accountsNow, toldApart, useBrokerCopy } from '../core/accounts';
import { type BrokerAccount, findAccount } from '../core/brokers';
import { hasBoundBroker } from '../core/state';
import { refreshQuietly, useBrokerStore, waitForBrokerAccount } from '../core/store';
import { trackBrokerPage } from '../core/tracking';
import { afterBind, watchWhereabouts } from './actions';
import { SheetEye } from './atoms/amounts';
import { useBrokerTone } from './atoms/tone';
import { type BrokerEntryContext, closeBindPanel, flushPending, useBrokerUiStore } from './brokerUiStore';
import { endReadings } from './discoveryItems';
import { ENTRY_POINT } from './entryPoint';
import { notify } from './notices';
import { BindPanelContent } from './panel/BindPanel';
import { onQuintaraBindResult, quintaraAuthFlowId } from './quintaraAttempt';

const QUINTARA = { name: 'Quintara' };

const accountsAt = (brokerId: string) => accountsNow().filter(({ broker }) => broker === brokerId);

function BindPanelSheet() {
  const t = useBrokerCopy();
  const { isDark } = useBrokerTone();
  const { bottom } = useSafeAreaInsets();
  const { open, ctx } = useBrokerUiStore((state) => state.panel);
  const hasLive = useBrokerStore(hasBoundBroker);

  // A request that was parked before the sheet could be drawn has no closing to wait for.
  useEffect(flushPending, []);
  useEffect(() => {
    if (!open) return;
    void refreshQuietly();
    trackBrokerPage('broker_bind_panel', ENTRY_POINT[useBrokerUiStore.getState().panel.ctx.entry]);
  }, [open]);

  const choiceTitle = ctx.chatKey ? 'pop.titleChat' : 'pop.titleHome';
  return (
    <QuintaraAccountSheet
      visible={open}
      onClose={closeBindPanel}
      onClosed={flushPending}
      title={t(hasLive ? choiceTitle : 'panel.titleBind')}
      headerExtra={<SheetEye />}
      closeLabel={t('panel.close')}
      showOtherBroker={false}
      isDark={isDark}
      bottomInset={bottom}
    >
      <BindPanelContent ctx={ctx} />
    </QuintaraAccountSheet>
  );
}

function returnTarget({ entry, chatKey }: BrokerEntryContext) {
  if (chatKey) return { source: 'chat', chatId: chatKey } as const;
  return entry === 'mine' ? ({ source: 'account' } as const) : ({ source: 'chat' } as const);
}

async function continueWithQuintara() {
  const isSignedIn = watchUser();
  const { ctx } = useBrokerUiStore.getState().qvBind;
  const hasNewerChoice = watchAccountChoices();
  const hasStayed = watchWhereabouts();
  notify('panel.bound', QUINTARA);
  const account = await waitForBrokerAccount('quintara');
  if (account && isSignedIn()) await afterBind(account, ctx, { isOutdated: hasNewerChoice(), hasStayed });
}

function failQuintaraLink() {
  onQuintaraBindResult('error', quintaraAuthFlowId());
  notify('panel.failed');
}

function QuintaraLinkDialog() {
  'use no memo'; // The flow's id is read anew at each drawing.
  const { open, ctx } = useBrokerUiStore((state) => state.qvBind);
  return (
    <QuintaraBindModal
      visible={open}
      onClose={() => useBrokerUiStore.setState(({ qvBind }) => ({ qvBind: { ...qvBind, open: false } }))}
      returnTo={returnTarget(ctx)}
      flow={{ entryPoint: 'input_account_chip', cardType: 'input_entry', bindFlowId: quintaraAuthFlowId() }}
      onDismiss={() => onQuintaraBindResult('closed', quintaraAuthFlowId())}
      onBindSuccess={continueWithQuintara}
      onError={failQuintaraLink}
    />
  );
}

async function findGone({ account_id }: BrokerAccount) {
  await useBrokerStore.getState().refresh();
  return findAccount(accountsNow(), account_id) ? undefined : [account_id];
}

async function disconnect(account: BrokerAccount) {
  const isSignedIn = watchUser();
  const { revoke } = useBrokerStore.getState();
  const goneIds = await orFind(revoke(account.account_id), () => findGone(account)).catch(() => undefined);
  if (isSignedIn()) {
    if (goneIds) endReadings(({ accountId }) => goneIds.includes(accountId));
    notify(goneIds ? 'panel.revoked' : 'panel.failed', { name: toldApart(account).name });
  }
  // The dialog can be closed meanwhile, and opened for another account.
  const asked = useBrokerUiStore.getState().revoke;
  if (asked?.account_id === account.account_id) useBrokerUiStore.setState({ revoke: null });
}

function DisconnectDialog() {
  const t = useBrokerCopy();
  const account = useBrokerUiStore((state) => state.revoke);
  // The account has gone already while the dialog closes.
  const [{ asked, count }, setAsked] = useState<{ asked: BrokerAccount | null; count: number }>({
    asked: null,
    count: 0,
  });
  if (account && account !== asked) setAsked({ asked: account, count: accountsAt(account.broker).length });
  const { busy, run } = useSingleRun();

  const name = asked?.name ?? '';
  const others = count > 1 ? `\n${t('panel.revokeMany', { count, name })}` : '';
  return (
    <QuintaraConfirmModal
      visible={account !== null}
      title={t('panel.revokeTitle', { name })}
      body={t('panel.revokeBody') + others}
      confirmLabel={t('panel.disconnect')}
      cancelLabel={t('panel.cancel')}
      busy={busy}
      onConfirm={() => account && run(() => disconnect(account))}
      onClose={() => useBrokerUiStore.setState({ revoke: null })}
    />
  );
}

function dropQuintaraAccounts() {
  notify('panel.revoked', QUINTARA);
  useBrokerStore.getState().dropAccounts(accountsAt('quintara').map(({ account_id }) => account_id));
  endReadings(({ broker }) => broker === 'quintara');
}

function QuintaraUnlinkDialog() {
  const visible = useBrokerUiStore((state) => state.qvUnbind);
  return (
    <QuintaraUnbindModal
      visible={visible}
      onClose={() => useBrokerUiStore.setState({ qvUnbind: false })}
      onUnbindSuccess={dropQuintaraAccounts}
      onError={showGlobalToast}
    />
  );
}

export const BrokerSurfaces = () => (
  <>
    <BindPanelSheet />
    <QuintaraLinkDialog />
    <DisconnectDialog />
    <QuintaraUnlinkDialog />
  </>
);
