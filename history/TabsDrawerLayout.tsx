import { Drawer, type DrawerContentComponentProps } from 'expo-router/drawer';
import type { ReactNode } from 'react';
import { useWindowDimensions } from 'react-native';

import { ContentPaneContext } from '@/shell/ui-kit/contentFrame';
import { getSplitLayout } from '@/shell/ui-kit/splitLayout';
import { useTheme } from '@/shell/ui-kit/theme';
import { useVerticalBar } from '@/shell/ui-kit/verticalBar';
import { WithAuthGuard } from '@/signin/AuthGuard';

import { ChatHistoryTabBootstrap } from './ChatHistoryTabBootstrap';
import { ChatHistoryDrawerContent } from './drawer/ChatHistoryDrawerContent';
import { buildChatFloatingHeaderOptions, buildHomeFloatingHeaderOptions } from './headerOptions';
import { DRAWER_PANEL_BG } from './styles';
import { ChatTabHeaderLeft, ChatTabHeaderRight, HomeTabHeaderLeft, HomeTabHeaderRight } from './TabHeaderButtons';
import { VerticalBarRail } from './VerticalBarRail';

const WIDEST_DRAWER = 320;
const DRAWER_SHARE = 0.88;
const SWIPE_EDGE_WIDTH = 48;

/** Leaves a strip of the screen in view, to press for closing. */
export const getDrawerWidth = (windowWidth: number) => Math.min(WIDEST_DRAWER, windowWidth * DRAWER_SHARE);

const renderDrawer = (props: DrawerContentComponentProps) => <ChatHistoryDrawerContent {...props} />;

/** Home and chats, with the history in a drawer, or beside them where there is room. */
export function TabsDrawerLayout() {
  const { width } = useWindowDimensions();
  const { split, sidebarWidth } = getSplitLayout(width);
  const { isDark } = useTheme();
  const bar = useVerticalBar();
  const rail = (primary: ReactNode, actions: ReactNode) =>
    bar.edge && { header: () => <VerticalBarRail bar={bar} primary={primary} actions={actions} /> };

  return (
    <WithAuthGuard>
      <ChatHistoryTabBootstrap />
      <ContentPaneContext value={split ? { offsetLeft: sidebarWidth } : null}>
        <Drawer
          drawerContent={renderDrawer}
          screenOptions={{
            headerShown: true,
            drawerType: split ? 'permanent' : 'front',
            overlayColor: 'rgba(0,0,0,0.32)',
            overlayAccessibilityLabel: 'Close drawer',
            drawerStyle: {
              width: split ? sidebarWidth : getDrawerWidth(width),
              backgroundColor: DRAWER_PANEL_BG,
              borderTopRightRadius: 0,
              borderBottomRightRadius: 0,
              borderRightWidth: 0,
              elevation: 0,
              shadowOpacity: 0,
            },
            swipeEnabled: !split,
            swipeEdgeWidth: SWIPE_EDGE_WIDTH,
          }}
        >
          <Drawer.Screen
            name="home"
            options={{
              ...buildHomeFloatingHeaderOptions(isDark),
              ...rail(<HomeTabHeaderLeft />, <HomeTabHeaderRight />),
            }}
          />
          <Drawer.Screen
            name="chat"
            options={{
              ...buildChatFloatingHeaderOptions(isDark),
              ...rail(<ChatTabHeaderLeft />, <ChatTabHeaderRight />),
            }}
          />
        </Drawer>
      </ContentPaneContext>
    </WithAuthGuard>
  );
}
