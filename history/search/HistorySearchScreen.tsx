import { useNavigation, useRouter } from 'expo-router';
import { useLayoutEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { keyboard } from '@/platform/keyboard';
import { runAfterInteractions } from '@/service/utils/runAfterInteractions';
import { FULL_WIDTH, useContentFrame } from '@/shell/ui-kit/contentFrame';
import { goBackIfPossible } from '@/shell/ui-kit/goBack';
import { holdPresses, LONG_HOLD_MS } from '@/shell/ui-kit/PressShield';
import { useInlineStatusRow } from '@/shell/ui-kit/verticalBar';

import { useHomeChatDrawer } from '../HomeChatDrawerProvider';
import { DRAWER_PANEL_BG } from '../styles';
import { DrawerHistorySearchSection } from './DrawerHistorySearchSection';
import { DrawerInlineSearchBar } from './DrawerInlineSearchBar';
import { resolveVeltaSearchSelection } from './searchSelection';
import type { HistorySearchResult } from './searchService';
import { useDrawerHistorySearch } from './useDrawerHistorySearch';

const FOCUS_DELAY_MS = 280;
const HEADER_PADDING = 10;
const BAR_HEIGHT = 40;

export function closeHistorySearchModal(
  router: Pick<ReturnType<typeof useRouter>, 'canDismiss' | 'dismiss' | 'canGoBack' | 'back'>,
) {
  try {
    if (router.canDismiss()) {
      router.dismiss();
      return;
    }
  } catch {
    // Without a stack around it there is nothing to dismiss.
  }
  if (router.canGoBack()) router.back();
}

/** Finds a message in all chats and opens its chat there. */
export function HistorySearchScreen() {
  const router = useRouter();
  const navigation = useNavigation();
  const { top, bottom } = useSafeAreaInsets();
  const { left, right } = useContentFrame(FULL_WIDTH, 'window');
  const { clusterReserve } = useInlineStatusRow();
  const { selectHistoryItem, closeHomeDrawer } = useHomeChatDrawer();
  const { setQuery, submit, ...search } = useDrawerHistorySearch(true);
  useLayoutEffect(() => navigation.setOptions({ contentStyle: { backgroundColor: DRAWER_PANEL_BG } }), [navigation]);

  function openHit(hit: HistorySearchResult) {
    const selection = resolveVeltaSearchSelection(hit);
    // No chat bears such an id, and in an address it would lead elsewhere.
    if (!selection || selection.chatId === '.' || selection.chatId === '..') {
      console.warn('[HistorySearch] invalid result:', hit.id, hit.url);
      return;
    }
    holdPresses(LONG_HOLD_MS);
    keyboard.dismiss();
    closeHistorySearchModal(router);
    closeHomeDrawer();
    runAfterInteractions(() => void selectHistoryItem(selection.chatId, selection.blockId));
  }

  const headerTop = top + HEADER_PADDING;
  return (
    <View
      className="flex-1"
      style={{ paddingLeft: left, paddingRight: right, paddingBottom: bottom, backgroundColor: DRAWER_PANEL_BG }}
    >
      <View
        style={{
          minHeight: headerTop + BAR_HEIGHT + HEADER_PADDING,
          paddingTop: headerTop,
          paddingBottom: HEADER_PADDING,
          paddingLeft: 18,
          paddingRight: 18 + clusterReserve,
          borderBottomWidth: StyleSheet.hairlineWidth,
          borderBottomColor: 'rgba(0,0,0,0.055)',
        }}
      >
        <DrawerInlineSearchBar
          query={search.query}
          onChange={setQuery}
          onSubmit={submit}
          onCancel={() => {
            keyboard.dismiss();
            goBackIfPossible();
          }}
          focusDelay={FOCUS_DELAY_MS}
        />
      </View>
      <View className="flex-1">
        <DrawerHistorySearchSection {...search} onLoadMore={() => void search.loadMore()} onSelect={openHit} />
      </View>
    </View>
  );
}
