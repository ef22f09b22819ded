import type { ChatEntrySource } from './queryTurns';

export type { ChatEntrySource };
/** Where the text of a question came from; "default_copy" is the composer's own suggestion. */
export type ChatInputSource = 'user_typed' | 'default_copy' | 'voice';
export type ChatInputType = 'text' | 'voice';

export interface ActiveSkillCard {
  skillName: string;
  /** Positions count from 0. */
  cardPosition: number;
  optionId?: string;
  optionText?: string;
  optionPosition?: number;
}

export interface PendingHotCardAsk {
  cardId: string;
  tag: string;
  symbol: string;
}

export interface PendingDailyCardChat {
  tag?: string;
  entrySource: 'why' | 'action' | 'cta';
  cardForm?: string;
  eventTypes?: unknown;
  symbol?: string;
}

let otpPageStart = 0;
let otpResendCount = 0;
let hotCardSwipes = 0;
let historyPage = 1;
let chatEntrySource: ChatEntrySource = 'home_input';
let chatInputSource: ChatInputSource = 'user_typed';
let chatPromptKey: string | null = null;
let chatInputType: ChatInputType = 'text';
let activeSkillCard: ActiveSkillCard | null = null;
let pendingHotCardAsk: PendingHotCardAsk | null = null;
let pendingDailyCardChat: PendingDailyCardChat | null = null;

/**
 * Facts that arise on one screen and are reported on another. They live as long as the process,
 * also across a sign-out. "Consume" reads a fact and resets it.
 */
export const veltaSensorsContext = {
  resetOtpSession() {
    otpPageStart = Date.now();
    otpResendCount = 0;
  },
  markOtpPageEnter() {
    otpPageStart = Date.now();
  },
  getOtpTimeOnPageSec: () => (otpPageStart ? Math.max(0, Math.round((Date.now() - otpPageStart) / 1000)) : 0),
  incrementOtpResendCount: () => (otpResendCount += 1),
  getOtpResendCount: () => otpResendCount,

  setChatEntrySource(source: ChatEntrySource) {
    chatEntrySource = source;
  },
  getChatEntrySource: () => chatEntrySource,
  consumeChatEntrySource() {
    const source = chatEntrySource;
    chatEntrySource = 'home_input';
    return source;
  },
  setChatInputSource(source: ChatInputSource, promptKey?: string | null) {
    chatInputSource = source;
    chatPromptKey = promptKey?.trim() || null;
  },
  getChatInputSource: () => chatInputSource,
  getChatPromptKey: () => chatPromptKey,
  setChatInputType(type: ChatInputType) {
    chatInputType = type;
  },
  getChatInputType: () => chatInputType,

  setActiveSkillCard(card: ActiveSkillCard | null) {
    activeSkillCard = card;
  },
  getActiveSkillCard: () => activeSkillCard,
  setPendingHotCardAsk(ask: PendingHotCardAsk) {
    pendingHotCardAsk = ask;
  },
  consumePendingHotCardAsk() {
    const ask = pendingHotCardAsk;
    pendingHotCardAsk = null;
    return ask;
  },
  setPendingDailyCardChat(chat: PendingDailyCardChat) {
    pendingDailyCardChat = chat;
  },
  consumePendingDailyCardChat() {
    const chat = pendingDailyCardChat;
    pendingDailyCardChat = null;
    return chat;
  },

  nextHotCardSwipeIndex: () => (hotCardSwipes += 1),
  resetHotCardSwipeIndex() {
    hotCardSwipes = 0;
  },
  nextHistoryLoadMorePage: () => (historyPage += 1),
  resetHistoryLoadMorePage() {
    historyPage = 1;
  },
};
