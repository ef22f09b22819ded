import { router, useNavigation, usePathname } from 'expo-router';
import { Keyboard } from 'react-native';

import { useTrackCta } from '@/analytics/currentPage';
import { veltaSensorsContext } from '@/analytics/funnelContext';
import { trackTopbarMenuClick, trackTopbarNewChatClick } from '@/analytics/trackers';
import { getChatRouteChatIdFromPathname } from '@/chat/engine/chatIds';
import { leaveActiveChatSession } from '@/chat/engine/sessionSwitch';
import { HomeIcon, MenuIcon, PlusIcon } from '@/shell/header/icons';
import { ScreenHeaderActions, ScreenHeaderIconButton } from '@/shell/header/ScreenHeaderButtons';
import { pressOnce } from '@/shell/ui-kit/PressShield';
import { useSplitLayout } from '@/shell/ui-kit/splitLayout';

import { useHomeChatDrawer } from './HomeChatDrawerProvider';

/** The drawer around the current screen acts on these. */
export const DrawerActions = {
  openDrawer: { type: 'OPEN_DRAWER' },
  closeDrawer: { type: 'CLOSE_DRAWER' },
  toggleDrawer: { type: 'TOGGLE_DRAWER' },
} as const;

function MenuButton() {
  const navigation = useNavigation();
  // Beside a permanent side bar there is nothing to open.
  if (useSplitLayout().split) return null;
  return (
    <ScreenHeaderIconButton
      preferNativeLiquidGlass
      icon={<MenuIcon />}
      accessibilityLabel="Menu"
      onPress={() => {
        trackTopbarMenuClick();
        // In a browser, the drawer does not do this by itself.
        Keyboard.dismiss();
        navigation.dispatch(DrawerActions.openDrawer);
      }}
    />
  );
}

function NewChatButton({ startNewChat }: { startNewChat: () => void }) {
  const navigation = useNavigation();
  return (
    <ScreenHeaderIconButton
      preferNativeLiquidGlass
      icon={<PlusIcon />}
      accessibilityLabel="New chat"
      onPress={() => {
        trackTopbarNewChatClick();
        veltaSensorsContext.setChatEntrySource('topbar_new');
        startNewChat();
        navigation.dispatch(DrawerActions.closeDrawer);
      }}
    />
  );
}

function HomeButton() {
  const pathname = usePathname();
  const trackCta = useTrackCta();
  const { reconcileNewChatPlaceholder } = useHomeChatDrawer();
  const leaveChat = () => {
    trackCta({ btn_name: 'btn_back_home', placement: 'chat_header' });
    const { leavingDraftId, leavingRealChatId } = leaveActiveChatSession(getChatRouteChatIdFromPathname(pathname));
    if (leavingDraftId) void reconcileNewChatPlaceholder(leavingDraftId, leavingRealChatId || undefined);
    router.replace('/(tabs)/home');
  };
  return (
    <ScreenHeaderIconButton
      preferNativeLiquidGlass
      icon={<HomeIcon />}
      accessibilityLabel="Home"
      // Home's cards lie under its clear header, and each asks a question.
      onPress={pressOnce(leaveChat)}
    />
  );
}

export const HomeTabHeaderLeft = () => (
  <ScreenHeaderActions>
    <MenuButton />
  </ScreenHeaderActions>
);

export const HomeTabHeaderRight = () => (
  <ScreenHeaderActions>
    <NewChatButton startNewChat={useHomeChatDrawer().handleNewChatAndOpenChat} />
  </ScreenHeaderActions>
);

export const ChatTabHeaderLeft = () => (
  <ScreenHeaderActions>
    <MenuButton />
    <HomeButton />
  </ScreenHeaderActions>
);

export const ChatTabHeaderRight = () => (
  <ScreenHeaderActions>
    <NewChatButton startNewChat={useHomeChatDrawer().handleNewChat} />
  </ScreenHeaderActions>
);
