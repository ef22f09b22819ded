/*
 * Lists the chat history of the drawer and turns touches on its rows into calls to the caller. The
 * history is split into pinned chats, drawn in the list's header, and the rest, drawn as dated
 * sections; both go through the same row code. The section keeps a map of row views, so a held row
 * can be measured and its menu placed. Paging, refreshing, the open menu and the press mark belong
 * to the caller, and chat ids are trimmed before they are compared or reported.
 */
import { memo, type RefObject, useRef } from 'react';
import { ActivityIndicator, SectionList, Text, View } from 'react-native';

import { veltaSensorsContext } from '@/analytics/funnelContext';
import { trackHistoryCardClick, trackHistoryLoadMore } from '@/analytics/trackers';
import { mapHistoryGroupKey } from '@/analytics/valueMappers';
import { CHAT_HISTORY_PAGE_SIZE, type ChatHistoryItem } from '@/chat/engine/chatService';
import { useLocaleStore } from '@/i18n/localeStore';
import { useTranslation } from '@/i18n/useTranslation';
import { RefreshControl } from '@/platform/refreshScroll';
import { useToday } from '@/shell/ui-kit/useNow';

import { groupChatHistory, isHistoryItemActionable, isUnsentChat, splitHistoryByPinned } from '../historyGroups';
import { isSameChatSession } from '../isSameChatSession';
import { ListEnd } from '../ListEnd';
import { DRAWER_PANEL_BG, drawerGroupLabelStyles, drawerMenuStyles, drawerSectionLabelStyles } from '../styles';
import { DrawerHistoryListItem } from './DrawerHistoryListItem';

/** Where a held row lies in the drawer panel. */
export interface DrawerHistoryAnchor {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface DrawerHistorySectionProps {
  history: ChatHistoryItem[];
  activeChatId?: string;
  onSelectHistory: (chatId: string) => void;
  onLoadMore: () => void;
  hasMore: boolean;
  isLoadingMore: boolean;
  isLoading: boolean;
  isRefreshing: boolean;
  /** The first page did not come. */
  hasFailed?: boolean;
  /** The same of the next page. */
  hasNextFailed?: boolean;
  onRefreshHistory: () => void;
  /** Anchors are measured against this view. */
  panelRef: RefObject<View | null>;
  actionOpenChatId?: string;
  onOpenActionMenu: (item: ChatHistoryItem, anchor: DrawerHistoryAnchor) => void;
  onCloseActionMenu: () => void;
  suppressNextPress: (chatId: string) => void;
  consumeSuppressPress: (chatId: string) => boolean;
}

/**
 * Taken from the tracker's own parameter, so the two types cannot drift apart.
 */
type HistoryGroupKey = Parameters<typeof trackHistoryCardClick>[0]['group'];

interface RowHandlers {
  register: (chatId: string, view: View | null) => void;
  press: (item: ChatHistoryItem, position: number, group: HistoryGroupKey) => void;
  pressIn: (chatId: string) => void;
  longPress: (item: ChatHistoryItem) => void;
}

interface HistoryRowProps {
  item: ChatHistoryItem;
  /** Counted from 1. */
  position: number;
  group: HistoryGroupKey;
  selected: boolean;
  actionOpen: boolean;
  handlers: RowHandlers;
}

// The list draws all its cells whenever one row changes; the others need not follow.
const HistoryRow = memo(function HistoryRow({
  item,
  position,
  group,
  selected,
  actionOpen,
  handlers,
}: HistoryRowProps) {
  // The same trimmed id is used to register the view and to look it up on a long press; a raw id
  // with spaces would miss the map.
  const chatId = item.chatId.trim();
  return (
    <View
      ref={(view) => {
        // React runs the returned function when the row goes away or the ref changes, so the map
        // does not keep views that are no longer mounted.
        handlers.register(chatId, view);
        return () => handlers.register(chatId, null);
      }}
      collapsable={false}
      style={drawerMenuStyles.cell}
    >
      <DrawerHistoryListItem
        item={item}
        selected={selected}
        pinned={item.isPinned}
        actionOpen={actionOpen}
        longPressEnabled={isHistoryItemActionable(item) || isUnsentChat(item)}
        onPressIn={() => handlers.pressIn(chatId)}
        onPress={() => handlers.press(item, position, group)}
        onLongPress={() => handlers.longPress(item)}
      />
    </View>
  );
});

/** The chats of the drawer: pinned ones on top, then group by group. */
export function DrawerHistorySection(props: DrawerHistorySectionProps) {
  const { history, activeChatId, isLoading, isLoadingMore, hasMore, isRefreshing, panelRef, actionOpenChatId } = props;
  const { onSelectHistory, onLoadMore, onRefreshHistory, onOpenActionMenu, onCloseActionMenu } = props;
  const { hasFailed, hasNextFailed, suppressNextPress, consumeSuppressPress } = props;
  const { t } = useTranslation('chat');
  const locale = useLocaleStore((state) => state.locale);
  const today = useToday();
  const rowViews = useRef(new Map<string, View>());

  const { pinned, unpinned } = splitHistoryByPinned(history);
  // The group names are display texts, so the analytics key is found by comparing them with
  // translations. Grouping and mapping must therefore use the same t.
  const sections = groupChatHistory(unpinned, t, locale, today).map(({ groupName, chats }) => ({
    key: groupName,
    data: chats,
    group: mapHistoryGroupKey(groupName, t('today'), t('thirtyDays')) as HistoryGroupKey,
  }));

  const activeId = activeChatId?.trim() ?? '';
  // Decides whether the looser session comparison may be used at all.
  const activeIsListed = history.some(({ chatId }) => chatId.trim() === activeId);
  // An exact id wins. The session comparison steps in just when the active id is not in the list;
  // otherwise a related chat could light up beside the right one. An empty id on either side
  // selects nothing.
  const isSelected = (chatId: string) =>
    Boolean(chatId && activeId) &&
    (chatId === activeId || (!activeIsListed && isSameChatSession(chatId, activeChatId)));

  const handlers: RowHandlers = {
    register: (chatId, view) => {
      // Rows without an id would all share the empty key and overwrite each other.
      if (!chatId) return;
      if (view) rowViews.current.set(chatId, view);
      else rowViews.current.delete(chatId);
    },
    // No press follows a long one, so its mark would swallow the next real press.
    pressIn: (chatId) => void consumeSuppressPress(chatId),
    press: (item, position, group) => {
      const chatId = item.chatId.trim();
      // The mark is used up by this check, so it swallows one press at most. A row without an id
      // cannot be opened.
      if (!chatId || consumeSuppressPress(chatId)) return;
      onCloseActionMenu();
      trackHistoryCardClick({ conversation_id: chatId, position, group });
      onSelectHistory(chatId);
    },
    // Opens the menu in three steps: mark the row, measure it, then report its place. If the row
    // or the panel is not mounted, nothing happens and no mark is left behind.
    longPress: (item) => {
      const chatId = item.chatId.trim();
      const row = rowViews.current.get(chatId);
      const panel = panelRef.current;
      if (!row || !panel) return;
      // Set before measuring, because the results arrive in callbacks and the finger may lift
      // before them.
      suppressNextPress(chatId);
      // Both views are measured in window coordinates and subtracted, as the menu is placed inside
      // the panel. A row at y 300 in a panel that starts at y 40 gets the anchor y 260.
      row.measureInWindow((x, y, width, height) =>
        panel.measureInWindow((panelX, panelY) =>
          onOpenActionMenu(item, { x: x - panelX, y: y - panelY, width, height }),
        ),
      );
    },
  };

  // The index counts within one group, so the first chat of each section reports position 1.
  // Pinned rows are mapped by hand and pass their own key; the list makes the keys of the others.
  const renderRow = (item: ChatHistoryItem, index: number, group: HistoryGroupKey, key?: string) => {
    const chatId = item.chatId.trim();
    return (
      <HistoryRow
        key={key}
        item={item}
        position={index + 1}
        group={group}
        selected={isSelected(chatId)}
        actionOpen={Boolean(chatId) && chatId === actionOpenChatId}
        handlers={handlers}
      />
    );
  };

  function loadMoreAtEnd() {
    // The list can report its end again while a page is on its way. Leaving before the tracker
    // keeps such repeats out of both the analytics and the requests.
    if (!hasMore || isLoadingMore) return;
    // Sent before the page is requested, so loaded_count is the page size and not the number of
    // chats that arrive.
    trackHistoryLoadMore({ page: veltaSensorsContext.nextHistoryLoadMorePage(), loaded_count: CHAT_HISTORY_PAGE_SIZE });
    onLoadMore();
  }

  // The spinner takes the whole place just while there is nothing to show; chats already listed
  // stay visible during a reload.
  if (isLoading && history.length === 0) {
    return (
      <View style={drawerMenuStyles.centred}>
        <ActivityIndicator color="#161616" />
      </View>
    );
  }

  // Pinned chats lie in the header, which the list does not count as items, so the empty text has
  // to check them itself. A failed first page shows there when the history is empty, and at the
  // list's end when it is not. With two chats, both pinned, the empty text stays away and the end
  // reports the failure.
  return (
    <SectionList
      sections={sections}
      keyExtractor={(item, index) => item.chatId || `draft-${item.time}-${index}`}
      renderItem={({ item, index, section }) => renderRow(item, index, section.group)}
      renderSectionHeader={({ section }) => (
        <View style={drawerGroupLabelStyles.band}>
          <Text role="heading" allowFontScaling={false} style={drawerGroupLabelStyles.label}>
            {section.key}
          </Text>
        </View>
      )}
      ListHeaderComponent={
        <View style={drawerMenuStyles.cell}>
          <Text role="heading" allowFontScaling={false} style={drawerSectionLabelStyles.label}>
            {t('historyTitle')}
          </Text>
          {pinned.map((item, index) => renderRow(item, index, 'pinned', `pinned-${item.chatId}-${index}`))}
        </View>
      }
      ListEmptyComponent={
        pinned.length === 0 && !isLoading ? (
          <Text style={drawerMenuStyles.empty}>{t(hasFailed ? 'requestFailed' : 'noMessages')}</Text>
        ) : null
      }
      ListFooterComponent={
        <ListEnd
          hasMore={hasMore}
          isLoading={isLoadingMore}
          hasFailed={hasNextFailed || (hasFailed && history.length > 0)}
        />
      }
      stickySectionHeadersEnabled
      onEndReached={loadMoreAtEnd}
      onEndReachedThreshold={0.25}
      onScrollBeginDrag={onCloseActionMenu}
      refreshControl={
        <RefreshControl
          refreshing={isRefreshing}
          onRefresh={onRefreshHistory}
          tintColor="#161616"
          colors={['#161616']}
          progressBackgroundColor={DRAWER_PANEL_BG}
        />
      }
      // Enough for a quick flick; a long history costs no more than a short one.
      windowSize={5}
      initialNumToRender={20}
      showsVerticalScrollIndicator={false}
      style={drawerMenuStyles.list}
      contentContainerStyle={drawerMenuStyles.content}
    />
  );
}
