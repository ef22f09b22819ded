/*
 * Keeps the chats in memory, builds them from the start data, and holds the lookups that the chat
 * routes share. chatData makes the map and the id counter once; addChat, findChat and findBlock
 * then work on the same objects, so a change to a found chat or block is the change to the stored
 * one. The lookups throw a refusal instead of returning nothing, so callers can use the result
 * without a check.
 */
import { failure, Refused } from '../../replies';
import type { StartValue } from '../../serviceState';
import { PRO_USER, startUser } from '../accounts';
import { PRO_CHAT, START_CHATS, type StartChat } from './startChats';

/**
 * A tool part keeps its toolCallId while its status changes; its detail holds either sources or a
 * summary.
 */
export type Part =
  | { type: 'text' | 'thinking'; text: string }
  | {
      type: 'tool';
      toolCallId: string;
      toolName: string;
      title: string;
      status: 'running' | 'done' | 'error';
      startTime: number;
      endTime?: number;
      detail?: { sources: { title: string; url: string; summary: string }[] } | { summary: string };
    };

export interface Block {
  blockId: string;
  chatId: string;
  role: 'user' | 'assistant';
  message: string;
  createTime: number;
  updateTime: number;
  /**
   * Questions carry no status. An answer is created as running and leaves that state when it is
   * finished, fails or is aborted.
   */
  status?: 'pending' | 'running' | 'final' | 'aborted';
  errorCode?: string;
  parts?: Part[];
  thinkMs?: number;
  processStartTime?: number;
  processEndTime?: number;
  answerStartTime?: number;
  answerEndTime?: number;
  feedback?: string;
  /** Answers from before there were parts. */
  reasoningContent?: string;
  toolContent?: unknown;
  attachments?: unknown[];
}

export interface Chat {
  chatId: string;
  userId: string;
  overview: string;
  updateTime: number;
  isPinned: boolean;
  /**
   * Decides the order among pinned chats, and is null for the others.
   */
  pinnedAt: number | null;
  veltaMode: 'normal' | 'pro';
  blocks: Block[];
}

const HOUR = 3_600_000;

export function chatData(start: StartValue) {
  let lastId = 0;
  // Chats and blocks draw from one counter, so no two drawn ids are equal. The count fills eight
  // hex digits after a fixed start: the 26th id ends in 0000001a.
  const newId = () => `65f0c1a2b3c4d5e6${(++lastId).toString(16).padStart(8, '0')}`;
  const owner = startUser(start).userId;
  const now = Date.now();

  function startChat({ chatId = newId(), title, messages, ...rest }: StartChat, position: number): Chat {
    // Without hoursAgo the place in the list is the age: the entry at index 3 is three hours old.
    const { hoursAgo = position, pinned = false, veltaMode = 'normal', answer } = rest;
    const updateTime = now - hoursAgo * HOUR;
    const blocks = messages.map((message, index): Block => {
      // Messages lie 20 seconds apart and the last one falls on the chat's own time. Of four, the
      // first is 60 seconds older.
      const createTime = updateTime - (messages.length - 1 - index) * 20_000;
      const block = { blockId: newId(), chatId, message, createTime, updateTime: createTime };
      if (index % 2 === 0) return { ...block, role: 'user' };
      // The fields of answer come last, so they win over the defaults before them.
      return { ...block, role: 'assistant', status: 'final', feedback: '', ...answer };
    });
    const pinnedAt = pinned ? updateTime : null;
    return { chatId, userId: owner, overview: title, updateTime, isPinned: pinned, pinnedAt, veltaMode, blocks };
  }

  const chats = start<StartChat[]>('chats', START_CHATS).map(startChat);
  // startChat gives every chat to the start user, so the owner is replaced here.
  chats.push({ ...startChat(PRO_CHAT, 0), userId: PRO_USER.userId });
  return { newId, chats: new Map(chats.map((chat) => [chat.chatId, chat])) };
}

export type Chats = ReturnType<typeof chatData>;

/**
 * Any mode but 'pro' becomes 'normal', since the value comes unchecked from a request.
 */
export function addChat({ chats, newId }: Chats, userId: string, overview: string, veltaMode: unknown): Chat {
  const chat: Chat = {
    chatId: newId(),
    userId,
    overview,
    updateTime: Date.now(),
    isPinned: false,
    pinnedAt: null,
    veltaMode: veltaMode === 'pro' ? 'pro' : 'normal',
    blocks: [],
  };
  chats.set(chat.chatId, chat);
  return chat;
}

/**
 * A chat of another user gets the same 404 as one that does not exist, so the reply does not tell
 * which it was.
 */
export function findChat({ chats }: Chats, userId: string, chatId = ''): Chat {
  const chat = chats.get(chatId);
  if (chat?.userId !== userId) throw new Refused(failure(404, `There is no chat ${chatId}`));
  return chat;
}

export function findBlock(chat: Chat, blockId = ''): Block {
  const block = chat.blocks.find((other) => other.blockId === blockId);
  if (!block) throw new Refused(failure(404, `There is no block ${blockId} in chat ${chat.chatId}`));
  return block;
}

/** Pinned chats first, then the newest. Chats in which nobody has asked anything yet are not listed. */
export const listedChats = ({ chats }: Chats, userId: string) =>
  [...chats.values()]
    .filter((chat) => chat.userId === userId && chat.blocks.length > 0)
    .sort((a, b) => (b.pinnedAt ?? 0) - (a.pinnedAt ?? 0) || b.updateTime - a.updateTime);
