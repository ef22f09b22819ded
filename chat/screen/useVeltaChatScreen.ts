import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { AppState } from 'react-native';

import { isDraftChatId } from '@/chat/engine/chatIds';
import type { ChatSession } from '@/chat/engine/ChatSession';
import { useChatMsgStore } from '@/chat/engine/chatStores';
import { chatSessionRegistry, useChatSessionUi } from '@/chat/engine/sessionRegistry';
import { useDraftText, writeDraftText } from '@/composer/chatDrafts';
import { runAfterInteractions } from '@/service/utils/runAfterInteractions';
import { useLatest } from '@/service/utils/useLatest';
import { isPrivacyPolicyAgreed } from '@/shell/consent/ensurePrivacyPolicyConsent';
import { hapticAnswerComplete } from '@/shell/ui-kit/haptics';

import { submitChatFeedback } from './messages/feedback';
import { type ChatScroll, type ChatScrollOptions, useChatScroll } from './scroll/useChatScroll';
import { consumePendingDraftLaunch } from './sending/draftLaunch';
import { type ChatDrawerCallbacks, useChatMessageSender } from './sending/useChatMessageSender';
import { useChatInitializer } from './useChatInitializer';
import { useHistoryLoadNonce } from './useHistoryLoadNonce';

/** Whatever still moves then, the messages show. */
const LONGEST_REVEAL_MS = 700;

type Session = ChatSession | undefined;

interface Reveal {
  session: Session;
  historyLoadNonce: number;
  isViewSettling: boolean;
}

/** Keeps the list covered until its messages are there and it stands at its end. */
function useReveal(
  conversation: {
    session: Session;
    routeChatId?: string;
    messageCount: number;
    isHistoryLoading: boolean;
    pendingScrollBlockId?: string;
  },
  { scrollToBottom, hasArrived }: Pick<ChatScroll, 'scrollToBottom' | 'hasArrived'>,
) {
  const { session, routeChatId, messageCount, isHistoryLoading, pendingScrollBlockId } = conversation;
  const historyLoadNonce = useHistoryLoadNonce();
  const [reveal, setReveal] = useState<Reveal>({ session, historyLoadNonce, isViewSettling: true });
  const isSame = reveal.session === session && reveal.historyLoadNonce === historyLoadNonce;
  if (!isSame) setReveal({ session, historyLoadNonce, isViewSettling: true });
  const setIsViewSettling = (isViewSettling: boolean) =>
    setReveal((current) => (current.isViewSettling === isViewSettling ? current : { ...current, isViewSettling }));

  // There is nothing that could jump.
  const isEmpty = messageCount === 0 || isDraftChatId(routeChatId);
  if (isSame && isEmpty && !isHistoryLoading && reveal.isViewSettling) setIsViewSettling(false);

  const scheduledFor = useRef<Pick<Reveal, 'session' | 'historyLoadNonce'>>(undefined);
  /** A message that comes within the first frames, such as the one that a read brings, must not take the jump away. */
  const awaitsJump = useRef(false);
  const show = useEffectEvent(() => setIsViewSettling(false));

  useEffect(() => {
    if (isHistoryLoading || isEmpty) return undefined;
    const scheduled = scheduledFor.current;
    scheduledFor.current = { session, historyLoadNonce };
    // The list is uncovered after the jump to that message, and stays there.
    if (pendingScrollBlockId) return undefined;
    if (scheduled?.session === session && scheduled?.historyLoadNonce === historyLoadNonce) {
      if (awaitsJump.current) scrollToBottom(false);
      awaitsJump.current = false;
      return show();
    }

    awaitsJump.current = true;
    let frame = 0;
    const showOnArrival = () => {
      frame = requestAnimationFrame(() => (hasArrived() ? show() : showOnArrival()));
    };
    const interactions = runAfterInteractions(() => {
      frame = requestAnimationFrame(() => {
        awaitsJump.current = false;
        scrollToBottom(false);
        showOnArrival();
      });
    });
    const fallback = setTimeout(() => show(), LONGEST_REVEAL_MS);
    return () => {
      interactions.cancel();
      cancelAnimationFrame(frame);
      clearTimeout(fallback);
    };
  }, [
    isHistoryLoading,
    isEmpty,
    messageCount,
    pendingScrollBlockId,
    routeChatId,
    session,
    historyLoadNonce,
    scrollToBottom,
    hasArrived,
  ]);

  return { isViewSettling: reveal.isViewSettling, setIsViewSettling };
}

/** Lets the view come to rest after an answer, and the person feel its end. */
function useAnswerEnd(session: Session, isGenerating: boolean, onAnswerEnd: () => void) {
  const seen = useRef({ session, isGenerating });
  useEffect(() => {
    const before = seen.current;
    seen.current = { session, isGenerating };
    // Going to another chat ends no answer.
    if (before.session !== session || !before.isGenerating || isGenerating) return;
    onAnswerEnd();
    const last = session?.getCachedMessages().at(-1);
    const isComplete = last?.role === 'assistant' && last.status === 'final';
    if (isComplete && AppState.currentState === 'active') hapticAnswerComplete();
  }, [session, isGenerating, onAnswerEnd]);
}

/** Binds a route to its conversation. What it gives changes with the state of the chat, not with streamed text. */
export function useVeltaChatScreen(
  routeChatId: string | undefined,
  drawerCallbacks: ChatDrawerCallbacks,
  scrollOptions: ChatScrollOptions,
) {
  const ui = useChatSessionUi(routeChatId, chatSessionRegistry, { steadyReveal: true });
  const { session, resolvedId, resolvedChatId, messageCount, isRevealing } = ui;
  const { isConnecting, isStreaming, lastError } = ui.sendUi;
  const isGenerating = isConnecting || isStreaming || isRevealing;
  const { isHistoryLoading, initError } = useChatInitializer({ routeChatId });
  const pendingDraftLaunch = useChatMsgStore((state) => state.pendingDraftLaunch);
  const historyLoadNonce = useHistoryLoadNonce();
  const setPendingScrollTarget = useChatMsgStore((state) => state.setPendingScrollTarget);
  const pendingScrollBlockId = useChatMsgStore(({ pendingScrollTarget: target }) =>
    target && target.chatId === routeChatId ? target.blockId : undefined,
  );
  const composerKey = resolvedId ?? '';
  const inputValue = useDraftText(composerKey);
  const setInputValue = useCallback((text: string) => writeDraftText(composerKey, text), [composerKey]);

  const autoScrollEnabledRef = useLatest(!isHistoryLoading && !pendingScrollBlockId);
  const isGeneratingRef = useLatest(isGenerating);
  const scroll = useChatScroll({ ...scrollOptions, autoScrollEnabledRef, isGeneratingRef });
  const { scrollToStickyTurn, resetUserScroll, onAnswerEnd } = scroll;

  const scrollToLastUserTurn = () =>
    scrollToStickyTurn(session?.getCachedMessages().findLastIndex(({ role }) => role === 'user') ?? -1);
  const sender = useChatMessageSender(routeChatId, scrollToLastUserTurn, drawerCallbacks);
  const { sendMessage, handleSendMessage } = sender;

  const { isViewSettling, setIsViewSettling } = useReveal(
    { session, routeChatId, messageCount, isHistoryLoading, pendingScrollBlockId },
    scroll,
  );
  useAnswerEnd(session, isGenerating, onAnswerEnd);

  const scrolledSession = useRef<Session>(undefined);
  const resetScroll = useEffectEvent(() => {
    // The first answer of a new chat goes on when the service has named the chat.
    resetUserScroll(isGenerating && scrolledSession.current === session);
    scrolledSession.current = session;
  });
  useEffect(() => resetScroll(), [routeChatId, historyLoadNonce]);

  const sendFirstMessage = useEffectEvent((message: string) => void sendMessage(message));
  useEffect(() => {
    const isReady = isDraftChatId(routeChatId) || !isHistoryLoading;
    if (!routeChatId || !isReady || !isPrivacyPolicyAgreed()) return;
    const message = consumePendingDraftLaunch(routeChatId);
    if (message) sendFirstMessage(message);
  }, [routeChatId, pendingDraftLaunch, isHistoryLoading]);

  return {
    ...scroll,
    isHistoryLoading,
    initError,
    isViewSettling,
    setIsViewSettling,
    routeChatId,
    currentChatId: routeChatId && !isDraftChatId(routeChatId) ? routeChatId : resolvedChatId,
    pendingScrollBlockId,
    clearPendingScrollTarget: () => setPendingScrollTarget(null),
    attachmentChatKey: composerKey,
    lastError,
    isStreaming,
    isConnecting,
    isRevealing,
    handleFeedback: submitChatFeedback,
    handleRetryMessage: sender.handleRetryMessage,
    handleCancelMessage: sender.handleCancelMessage,
    handleEditUserMessage: sender.handleEditUserMessage,
    handleCancelEditUserMessage: sender.handleCancelEditUserMessage,
    inputValue,
    setInputValue,
    onHeroSend: () => void handleSendMessage(),
  };
}

export type ChatScreenModel = ReturnType<typeof useVeltaChatScreen>;
