import { type Href, router } from 'expo-router';

import { chatSessionHref } from '@/chat/engine/chatIds';
import { rememberChatVeltaMode } from '@/chat/engine/chatMode';
import { batchGetMessages } from '@/chat/engine/chatService';
import { useChatMsgStore } from '@/chat/engine/chatStores';
import { chatSessionRegistry } from '@/chat/engine/sessionRegistry';
import { switchToChatSession } from '@/chat/engine/sessionSwitch';
import { closeHomeDrawer } from '@/history/drawerClose';
import type { NotificationEvent } from '@/service/api/notificationProtocol';
import { isWithin } from '@/service/utils/isWithin';
import { signedInUserId } from '@/session/authStore';

import { requestNotificationHistoryRefresh } from './historyRefresh';
import { notificationLog, notificationWarn } from './notificationLog';
import { chatNoticeId, showNotification } from './notificationStore';

const NOTICE_INTERVAL_MS = 12_000;

const lastNoticeTimes = new Map<string, number>();

function openChatAt(chatId: string, blockId?: string) {
  const { activeRouteChatId, bumpHistoryLoad, setPendingScrollTarget } = useChatMsgStore.getState();
  if (switchToChatSession(chatId, activeRouteChatId).needsHistoryLoad) bumpHistoryLoad();
  if (blockId) setPendingScrollTarget({ chatId, blockId });
  closeHomeDrawer();
  try {
    router.push(chatSessionHref(chatId) as Href);
  } catch (error) {
    notificationWarn('opening the chat failed', error);
  }
}

/** A notice that leads to the block, unless its chat has just had one. */
export function showBackgroundChatNotice({ conversationId, blockId }: { conversationId: string; blockId?: string }) {
  const chatId = conversationId.trim();
  if (!chatId || isWithin(lastNoticeTimes.get(chatId) ?? -Infinity, NOTICE_INTERVAL_MS)) return;
  lastNoticeTimes.set(chatId, Date.now());
  showNotification({ id: chatNoticeId(chatId), onPress: () => openChatAt(chatId, blockId) });
}

/** The screen may still show the chat under its draft id. */
function isOnScreen(chatId: string) {
  const shownId = useChatMsgStore.getState().activeRouteChatId?.trim();
  return Boolean(shownId && chatSessionRegistry.resolve(shownId) === chatSessionRegistry.resolve(chatId));
}

/** Brings a finished reply to its chat, or to the person's attention. Rejects when its block cannot be had. */
export async function applyNotificationEvent(event: NotificationEvent): Promise<void> {
  const userId = signedInUserId();
  const chatId = event.conversationId.trim();
  const blocks = await batchGetMessages(event.blockId, 'pro');
  if (signedInUserId() !== userId) return;
  const found = blocks.find(({ blockId }) => blockId === event.blockId) ?? blocks[0];
  if (!found) throw new Error(`notification block not found: ${event.blockId}`);
  const block = { ...found, chatId: found.chatId || chatId };
  rememberChatVeltaMode(chatId, 'pro');
  rememberChatVeltaMode(block.chatId, 'pro');

  const session = isOnScreen(chatId) ? chatSessionRegistry.getOrCreate(chatId) : chatSessionRegistry.get(chatId);
  // A session that gets a message before it has read the device's cache ignores that cache, and overwrites it.
  await session?.ready();
  if (signedInUserId() !== userId) return;
  const hasHistory = Boolean(session?.messageCount());
  notificationLog('apply', chatId, block.blockId, { hasHistory });

  // This one reply must not pass for the whole chat.
  if (!hasHistory) session?.awaitHistory();
  const isNew = session?.addReply(block) ?? true;
  if (session && isOnScreen(chatId)) {
    if (!hasHistory) useChatMsgStore.getState().bumpHistoryLoad();
    return;
  }
  if (isNew) showBackgroundChatNotice({ conversationId: chatId, blockId: block.blockId });
  if (!session) requestNotificationHistoryRefresh();
}
