import { usePathname } from 'expo-router';

import { prepareSendAttachments } from '@/attachments/drafts';
import { makePromisedChat } from '@/brokers/ui/actions';
import { getChatRouteChatIdFromPathname } from '@/chat/engine/chatIds';
import { HOME_COMPOSER } from '@/chat/engine/chatStores';
import { type ChatDraft, takeDraft } from '@/composer/chatDrafts';
import { useHomeChatDrawer } from '@/history/HomeChatDrawerProvider';
import { showGlobalToast } from '@/service/toast/globalToast';
import { useLatest } from '@/service/utils/useLatest';
import { ensurePrivacyPolicyConsent } from '@/shell/consent/ensurePrivacyPolicyConsent';

import { openDraftChat } from './openDraftChat';

/** Home and the new-chat screen show the same draft until it starts a chat. */
export const homeChatAttachmentKey = HOME_COMPOSER;

interface ChatStart {
  /** The question came from elsewhere: what stands in the composer stays there. */
  keepsDraft?: boolean;
}

/**
 * Starts a chat with its first question, which takes the files of the composer with it. Resolves with its id, or
 * with nothing when no chat was started.
 */
export function useStartChatWithMessage() {
  const { reconcileNewChatPlaceholder } = useHomeChatDrawer();
  const pathname = useLatest(usePathname());

  return async (text: string, { keepsDraft = false }: ChatStart = {}): Promise<string | undefined> => {
    if (!text.trim() || !(await ensurePrivacyPolicyConsent())) return undefined;
    const check = keepsDraft ? undefined : prepareSendAttachments(HOME_COMPOSER, text);
    if (check && !check.ok) {
      showGlobalToast(check.message);
      return undefined;
    }
    const chatId = await makePromisedChat(text.trim());
    if (chatId === null) return undefined;
    let draft: ChatDraft = { text, files: [] };
    if (!keepsDraft) {
      // All this can take its time, and the person goes on writing.
      const written = takeDraft(HOME_COMPOSER);
      draft = written.text.trim() ? written : { ...written, text };
    }
    return openDraftChat({
      chatId,
      message: draft.text.trim(),
      files: draft.files,
      leavingChatId: getChatRouteChatIdFromPathname(pathname.current),
      reconcileNewChatPlaceholder,
    });
  };
}
