import { usePathname } from 'expo-router';

import { homeAttachmentChatKey, prepareSendAttachments } from '@/attachments/drafts';
import { getChatRouteChatIdFromPathname } from '@/chat/engine/chatIds';
import { useHomeChatDrawer } from '@/history/HomeChatDrawerProvider';
import { showGlobalToast } from '@/service/toast/globalToast';
import { useLatest } from '@/service/utils/useLatest';
import { ensurePrivacyPolicyConsent } from '@/shell/consent/ensurePrivacyPolicyConsent';

import { openDraftChat } from './openDraftChat';

/** Home and the new-chat screen show the same attachments until a chat starts. */
export const homeChatAttachmentKey = homeAttachmentChatKey('trade');

/** Starts a chat with its first question. Resolves with the draft id, or with nothing when no chat was started. */
export function useStartChatWithMessage() {
  const { reconcileNewChatPlaceholder } = useHomeChatDrawer();
  const pathname = useLatest(usePathname());

  return async (text: string): Promise<string | undefined> => {
    const message = text.trim();
    if (!message || !(await ensurePrivacyPolicyConsent())) return undefined;
    const attachments = prepareSendAttachments(homeChatAttachmentKey, message);
    if (!attachments.ok) {
      showGlobalToast(attachments.message);
      return undefined;
    }
    return openDraftChat({
      message,
      leavingChatId: getChatRouteChatIdFromPathname(pathname.current),
      attachmentKey: homeChatAttachmentKey,
      reconcileNewChatPlaceholder,
    });
  };
}
