import { usePathname } from 'expo-router';

import { prepareSendAttachments } from '@/attachments/drafts';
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
 * Starts a chat with its first question, which takes the files of the composer with it. Resolves with the draft id, or
 * with nothing when no chat was started.
 */
export function useStartChatWithMessage() {
  const { reconcileNewChatPlaceholder } = useHomeChatDrawer();
  const pathname = useLatest(usePathname());

  return async (text: string, { keepsDraft = false }: ChatStart = {}): Promise<string | undefined> => {
    if (!text.trim() || !(await ensurePrivacyPolicyConsent())) return undefined;
    let draft: ChatDraft = { text, files: [] };
    if (!keepsDraft) {
      const check = prepareSendAttachments(HOME_COMPOSER, text);
      if (!check.ok) {
        showGlobalToast(check.message);
        return undefined;
      }
      // The consent can take its time, and the person goes on writing.
      const written = takeDraft(HOME_COMPOSER);
      draft = written.text.trim() ? written : { ...written, text };
    }
    return openDraftChat({
      message: draft.text.trim(),
      files: draft.files,
      leavingChatId: getChatRouteChatIdFromPathname(pathname.current),
      reconcileNewChatPlaceholder,
    });
  };
}
