import { useChatMsgStore } from '@/chat/engine/chatStores';

let lastTakenLaunchId = 0;

/** The first message of a new chat, for its own screen and only once, whatever the store still holds. */
export function consumePendingDraftLaunch(draftId: string): string | undefined {
  const { pendingDraftLaunch: launch, clearPendingDraftLaunch } = useChatMsgStore.getState();
  if (!launch || launch.draftId !== draftId || launch.launchId <= lastTakenLaunchId) return undefined;
  lastTakenLaunchId = launch.launchId;
  clearPendingDraftLaunch();
  return launch.message;
}
