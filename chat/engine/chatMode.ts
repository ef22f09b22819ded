import { isProModeOn, useChatProSettingsStore } from '@/service/proSettings';
import type { ChatVeltaMode } from '@/service/requestTypes';

import { isDraftChatId } from './chatIds';

export type ToolPresentationMode = 'pro' | 'standard';
export type ChatModeCheck = { ok: true } | { ok: false; chatMode: ChatVeltaMode };

interface ChatModeMismatch {
  mismatch: boolean;
  /** Only for a chat whose mode is known. */
  chatMode?: ChatVeltaMode;
  uiMode: ChatVeltaMode;
}

/** The mode in which each chat was created, as far as the app has seen it. */
const chatModes = new Map<string, ChatVeltaMode>();

/** Anything but "pro" counts as normal. A chat once known as Pro stays Pro. */
export function rememberChatVeltaMode(chatId: string | null | undefined, mode?: unknown) {
  const id = chatId?.trim();
  if (!id || isDraftChatId(id)) return;
  if (mode === 'pro') chatModes.set(id, 'pro');
  else if (!chatModes.has(id)) chatModes.set(id, 'normal');
}

export function rememberChatVeltaModesFromHistory(rows: readonly { chatId?: string | null; veltaMode?: unknown }[]) {
  rows.forEach(({ chatId, veltaMode }) => rememberChatVeltaMode(chatId, veltaMode));
}

export const getRememberedChatVeltaMode = (chatId?: string | null): ChatVeltaMode | undefined =>
  chatModes.get(chatId?.trim() ?? '');

/** The mode that a new chat would get now. */
export const currentUiChatMode = (): ChatVeltaMode =>
  isProModeOn(useChatProSettingsStore.getState()) ? 'pro' : 'normal';

/** The mode in which a question joins its chat. */
export const questionMode = (chatId: string): ChatVeltaMode =>
  (useChatProSettingsStore.getState().isProUnknown && getRememberedChatVeltaMode(chatId)) || currentUiChatMode();

export const toolPresentationModeForChat = (chatId?: string | null): ToolPresentationMode =>
  (getRememberedChatVeltaMode(chatId) ?? currentUiChatMode()) === 'pro' ? 'pro' : 'standard';

/** While it is not known whether Pro is on, nothing speaks against a chat's own mode. */
export function isChatModeMismatch(chatId?: string | null): ChatModeMismatch {
  const uiMode = currentUiChatMode();
  const chatMode = getRememberedChatVeltaMode(chatId);
  if (!chatMode) return { mismatch: false, uiMode };
  return { mismatch: chatMode !== uiMode && !useChatProSettingsStore.getState().isProUnknown, chatMode, uiMode };
}

/**
 * Refuses to continue a chat in another mode than its own. For a chat that the app has not seen yet,
 * `loadMode` reads it from the service and records its mode.
 */
export async function assertChatModeAllowsSend(
  chatId: string | null | undefined,
  loadMode: (chatId: string) => Promise<unknown>,
): Promise<ChatModeCheck> {
  const id = chatId?.trim() ?? '';
  if (!id || isDraftChatId(id)) return { ok: true };
  if (!getRememberedChatVeltaMode(id)) await loadMode(id);
  const { mismatch, chatMode } = isChatModeMismatch(id);
  return mismatch && chatMode ? { ok: false, chatMode } : { ok: true };
}
