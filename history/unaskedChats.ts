import AsyncStorage from '@react-native-async-storage/async-storage';
import { create } from 'zustand';

import { applyChatMetaToHistory, type ChatHistoryItem, type ChatMeta } from '@/chat/engine/historyRows';
import { numberOf, parseJsonRecord, recordsOf, textOf } from '@/service/utils/unknownValues';
import { signedInUserId } from '@/session/authStore';

const STORAGE_KEY = '@velta_native/unasked_chats';
const MAX_KEPT = 50;

interface UnaskedChat extends ChatHistoryItem {
  userId: string;
}

/**
 * Chats that the app has begun for a person, such as with the reading of an account. The service lists a chat only
 * once something has been asked in it, so until then the device keeps its row.
 */
export const useUnaskedChatStore = create<{ chats: UnaskedChat[] }>()(() => ({ chats: [] }));

let reading: Promise<void> | undefined;

function readChat(record: Record<string, unknown>): UnaskedChat | undefined {
  const [userId, chatId, title] = [record.userId, record.chatId, record.title].map(textOf);
  if (!userId || !chatId || !title) return undefined;
  return {
    userId,
    chatId,
    title,
    time: numberOf(record.time) ?? 0,
    isPinned: record.isPinned === true,
    pinnedAt: numberOf(record.pinnedAt) ?? null,
    veltaMode: record.veltaMode === 'pro' ? 'pro' : undefined,
  };
}

async function readStored() {
  const stored = parseJsonRecord(await AsyncStorage.getItem(STORAGE_KEY).catch(() => null));
  const chats = recordsOf(stored?.chats).flatMap((record) => readChat(record) ?? []);
  if (chats.length > 0) useUnaskedChatStore.setState((state) => ({ chats: [...state.chats, ...chats] }));
}

export const readUnaskedChats = () => (reading ??= readStored());

async function change(next: (chats: UnaskedChat[]) => UnaskedChat[]) {
  // Before the stored ones are known, a write would lose them.
  await readUnaskedChats();
  const { chats: before } = useUnaskedChatStore.getState();
  const chats = next(before).slice(0, MAX_KEPT);
  if (chats.length === before.length && chats.every((chat, at) => chat === before[at])) return;
  useUnaskedChatStore.setState({ chats });
  await AsyncStorage.setItem(STORAGE_KEY, JSON.stringify({ chats })).catch(() => undefined);
}

export function addUnaskedChat(row: ChatHistoryItem) {
  const userId = signedInUserId();
  if (userId) void change((chats) => [{ ...row, userId }, ...chats]);
}

/** The rows of whoever used this device before go. */
export const keepUnaskedChatsOf = (userId: string) =>
  void change((chats) => chats.filter((chat) => chat.userId === userId));

/** For chats that the service lists by now, or that are deleted. */
export const forgetUnaskedChats = (chatIds: readonly string[]) =>
  void change((chats) => chats.filter(({ chatId }) => !chatIds.includes(chatId)));

export const changeUnaskedChat = (meta: ChatMeta) =>
  void change((chats) =>
    chats.some(({ chatId }) => chatId === meta.chatId) ? (applyChatMetaToHistory(chats, meta) as UnaskedChat[]) : chats,
  );

/** The service's rows, with the person's unasked chats above them. In Pro mode the list holds Pro chats only. */
export function withUnaskedChats(
  history: ChatHistoryItem[],
  chats: readonly UnaskedChat[],
  { userId, isPro }: { userId: string | null; isPro: boolean },
): ChatHistoryItem[] {
  const listed = new Set(history.map(({ chatId }) => chatId));
  const missing = chats.filter(
    (chat) => chat.userId === userId && !listed.has(chat.chatId) && (!isPro || chat.veltaMode === 'pro'),
  );
  return missing.length > 0 ? [...missing, ...history] : history;
}
