import { router, usePathname, useSegments } from 'expo-router';
import { createContext, type ReactNode, use, useEffect, useLayoutEffect, useRef, useState } from 'react';

import { veltaSensorsContext } from '@/analytics/funnelContext';
import { CHAT_INDEX_HREF, getChatRouteChatIdFromPathname, isChatIndexRoute } from '@/chat/engine/chatIds';
import { useChatMsgStore } from '@/chat/engine/chatStores';
import { registerChatHistoryClear } from '@/chat/engine/historyClear';
import { type ChatSessionLeaveResult, leaveActiveChatSession } from '@/chat/engine/sessionSwitch';
import { openChat } from '@/chat/screen/openChat';
import { appTranslator } from '@/i18n/translator';
import { registerNotificationHistoryRefresh } from '@/notifications/historyRefresh';
import { useChatProSettingsStore } from '@/service/proSettings';
import { showGlobalToast } from '@/service/toast/globalToast';
import { useAuthStore } from '@/session/authStore';
import { ensurePrivacyPolicyConsent } from '@/shell/consent/ensurePrivacyPolicyConsent';

import { closeHomeDrawer, registerDrawerClose } from './drawerClose';
import { rememberSettingsReturnHref } from './settingsReturn';
import { type ChatHistory, useChatHistory } from './useChatHistory';

export interface HomeChatDrawerContextValue extends ChatHistory {
  /** The chat on screen, drafts included. */
  activeRouteChatId?: string;
  /** Opens a chat, at the given message if there is one. */
  selectHistoryItem: (chatId: string, blockId?: string) => Promise<void>;
  openSettingsFromDrawer: () => void;
  handleNewChat: () => void;
  /** The same under the name that the home header uses. */
  handleNewChatAndOpenChat: () => void;
  registerDrawerClose: typeof registerDrawerClose;
  closeHomeDrawer: typeof closeHomeDrawer;
}

const HomeChatDrawerContext = createContext<HomeChatDrawerContextValue | null>(null);

interface ShownRoute {
  pathname: string;
  segments: readonly string[];
}

/** The ways from one chat to another. Made once, since effects of other screens depend on them. */
function createChatWays(reconcileNewChatPlaceholder: ChatHistory['reconcileNewChatPlaceholder']) {
  // What a person does may end after a wait, when another screen is there already.
  let route: ShownRoute = { pathname: '', segments: [] };
  const shownChatId = () => getChatRouteChatIdFromPathname(route.pathname);

  const followLeftDraft = ({ leavingDraftId, leavingRealChatId }: ChatSessionLeaveResult) => {
    if (leavingDraftId) void reconcileNewChatPlaceholder(leavingDraftId, leavingRealChatId || undefined);
  };

  async function selectHistoryItem(chatId: string, blockId?: string) {
    if (!chatId.trim() || !(await ensurePrivacyPolicyConsent())) return;
    veltaSensorsContext.setChatEntrySource('history_followup');
    followLeftDraft(openChat(chatId, { blockId, leavingChatId: shownChatId() }));
  }

  function handleNewChat() {
    if (isChatIndexRoute(route.segments)) {
      showGlobalToast(appTranslator.t('chat:alreadyOnNewChat'));
      return;
    }
    followLeftDraft(leaveActiveChatSession(shownChatId()));
    router.replace(CHAT_INDEX_HREF);
  }

  function openSettingsFromDrawer() {
    rememberSettingsReturnHref(route.pathname, route.segments);
    router.navigate('/(settings)/me');
  }

  return {
    followRoute: (shown: ShownRoute) => {
      route = shown;
    },
    ways: { selectHistoryItem, openSettingsFromDrawer, handleNewChat, handleNewChatAndOpenChat: handleNewChat },
  };
}

/** Keeps the list in step with who is signed in and with the mode whose chats it shows. */
function useHistoryLifecycle({ clearHistory, refreshHistory, resetAndLoad }: ChatHistory) {
  const signedIn = useAuthStore((state) => Boolean(state.token));
  const isProEnabled = useChatProSettingsStore((state) => state.isProEnabled);
  const shownMode = useRef(isProEnabled);

  useEffect(() => registerChatHistoryClear(clearHistory), [clearHistory]);
  useEffect(() => registerNotificationHistoryRefresh(refreshHistory), [refreshHistory]);
  useEffect(() => {
    if (!signedIn) clearHistory();
  }, [signedIn, clearHistory]);
  useEffect(() => {
    if (shownMode.current === isProEnabled) return;
    shownMode.current = isProEnabled;
    if (useAuthStore.getState().token) void resetAndLoad();
  }, [isProEnabled, resetAndLoad]);
}

/** Owns the list of chats for the whole app, and the ways from one chat to another. */
export function HomeChatDrawerProvider({ children }: { children: ReactNode }) {
  const pathname = usePathname();
  const segments: readonly string[] = useSegments();
  const activeRouteChatId = getChatRouteChatIdFromPathname(pathname);
  const setActiveRouteChatId = useChatMsgStore((state) => state.setActiveRouteChatId);
  useEffect(() => setActiveRouteChatId(activeRouteChatId), [activeRouteChatId, setActiveRouteChatId]);

  const list = useChatHistory();
  useHistoryLifecycle(list);
  const [{ followRoute, ways }] = useState(() => createChatWays(list.reconcileNewChatPlaceholder));
  useLayoutEffect(() => followRoute({ pathname, segments }), [pathname, segments, followRoute]);

  return (
    <HomeChatDrawerContext value={{ ...list, activeRouteChatId, ...ways, registerDrawerClose, closeHomeDrawer }}>
      {children}
    </HomeChatDrawerContext>
  );
}

export function useHomeChatDrawer(): HomeChatDrawerContextValue {
  const drawer = use(HomeChatDrawerContext);
  if (!drawer) throw new Error('useHomeChatDrawer must be used within HomeChatDrawerProvider');
  return drawer;
}
