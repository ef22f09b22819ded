import { router } from 'expo-router';
import { useRef } from 'react';

import { activeBrokerChatKey } from '@/brokers/ui/activeChatKey';
import { openBindPanel } from '@/brokers/ui/brokerUiStore';
import { openLink } from '@/chat/text/openLink';
import { useLocaleStore } from '@/i18n/localeStore';
import { useTranslation } from '@/i18n/useTranslation';
import type { QuintaraFlowLink } from '@/quintara-link/appLinks';
import { openQuintaraAuthSession } from '@/quintara-link/authSession';
import { isLinkedAfterVisit, watchLinkOwner } from '@/quintara-link/bindStore';
import { openQuintaraH5Session } from '@/quintara-link/web/flowSession';
import { useToast } from '@/service/toast/ToastProvider';
import { openBrowser } from '@/shell/webview/openBrowser';

import { readWebAddress, resolveChatLink } from './linkRouting';

type QuintaraLinkEntryPoint = 'chat_card' | 'switch_fallback';

/** Cards open web pages only. */
export function openWebPage(url: string) {
  const address = readWebAddress(url.trim());
  if (address) openBrowser(address);
}

/** Follows the links of one chat. Each of the brokerage's flows runs once at a time. */
export function useChatLinks(chatId?: string) {
  const { t } = useTranslation('profile');
  const toast = useToast();
  const locale = useLocaleStore((state) => state.locale);
  const running = useRef({ auth: false, flow: false });

  const showFailure = () => toast.show(t('velta_settings_quintara_bind_failed'));

  async function runOnce(name: keyof typeof running.current, visit: () => Promise<void>) {
    if (running.current[name]) return;
    running.current[name] = true;
    await visit().catch(showFailure);
    running.current[name] = false;
  }

  const linkQuintara = (entryPoint: QuintaraLinkEntryPoint) =>
    runOnce('auth', async () => {
      const isSameOwner = watchLinkOwner();
      const seed = { entryPoint, cardType: 'chat_card' };
      const { type } = await openQuintaraAuthSession(locale, { source: 'chat', chatId }, router, seed);
      const isLinked = type === 'success' && (await isLinkedAfterVisit());
      if (!isSameOwner()) return;
      if (isLinked) toast.show(t('velta_settings_quintara_bind_success'));
      else if (type !== 'cancelled') showFailure();
    });

  const openFlowPage = (flow: QuintaraFlowLink) =>
    runOnce('flow', async () => {
      const { type } = await openQuintaraH5Session({ ...flow, locale, router });
      if (type === 'error') showFailure();
    });

  function onLinkPress(url: string) {
    const link = resolveChatLink(url);
    switch (link?.kind) {
      case 'quintaraAuth':
        return void linkQuintara('chat_card');
      case 'bindBroker':
        return openBindPanel({ entry: 'guide', chatKey: activeBrokerChatKey() });
      case 'quintaraFlow':
        return void openFlowPage(link.flow);
      case 'web':
        return openBrowser(link.address);
      case 'system':
        return openLink(link.address);
    }
  }

  return { onLinkPress, linkQuintara };
}
