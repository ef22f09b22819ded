import { useChatMsgStore } from '@/chat/engine/chatStores';
import { chatSessionRegistry } from '@/chat/engine/sessionRegistry';
import { withdrawText } from '@/composer/chatDrafts';
import { appTranslator } from '@/i18n/translator';
import { showAlert } from '@/platform/alert';
import type { ChatVeltaMode } from '@/service/requestTypes';
import { watchUser } from '@/session/authStore';
import { ensurePrivacyPolicyConsent } from '@/shell/consent/ensurePrivacyPolicyConsent';

import { openDraftChat } from './openDraftChat';

export interface PlaceholderReconciler {
  reconcileNewChatPlaceholder: (leavingId: string, realChatId?: string) => unknown;
}

async function askInNewChat(text: string, drawer?: PlaceholderReconciler) {
  const message = text.trim();
  if (!message || !(await ensurePrivacyPolicyConsent())) return;
  const { activeRouteChatId } = useChatMsgStore.getState();
  if (activeRouteChatId) withdrawText(chatSessionRegistry.resolve(activeRouteChatId), message);
  openDraftChat({
    message,
    leavingChatId: activeRouteChatId,
    reconcileNewChatPlaceholder: drawer?.reconcileNewChatPlaceholder,
  });
}

/**
 * A chat goes on only in the mode in which it began. Offers to ask the question in a new chat, unless there is no text:
 * what a card asks makes sense only in its own chat.
 */
export function showModeMismatchAlert(chatMode: ChatVeltaMode, text?: string, drawer?: PlaceholderReconciler) {
  const t = appTranslator.getFixedT(null, 'chat');
  const isSameUser = watchUser();
  const ask = () => void (text && isSameUser() && askInNewChat(text, drawer));
  showAlert(t('modeMismatchTitle'), t(chatMode === 'pro' ? 'modeMismatchBodyPro' : 'modeMismatchBodyNormal'), [
    { text: t('modeMismatchStay'), style: 'cancel' },
    ...(text ? [{ text: t('modeMismatchNewChat'), onPress: ask }] : []),
  ]);
}
