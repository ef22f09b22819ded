/*
 * Holds the state behind the drawer's row menu and its delete question. A long press marks the row
 * and opens the menu; the mark then stops the press that might follow from opening the chat.
 */
import { useState } from 'react';

import type { ChatHistoryItem } from '@/chat/engine/historyRows';
import { hapticHistoryLongPress } from '@/shell/ui-kit/haptics';

import { HISTORY_LONG_PRESS_MS } from './DrawerHistoryListItem';
import type { DrawerHistoryAnchor } from './DrawerHistorySection';

/** The next press of one row is not meant. */
function createPressMark() {
  // A plain variable, so setting or using up the mark causes no redraw.
  let suppressed: string | null = null;
  return {
    suppressNextPress: (chatId: string) => {
      suppressed = chatId;
    },
    consumeSuppressPress: (chatId: string) => {
      // Another row's press leaves the mark in place.
      if (suppressed !== chatId) return false;
      suppressed = null;
      return true;
    },
  };
}

interface OpenMenu {
  menuItem: ChatHistoryItem | null;
  anchor: DrawerHistoryAnchor | null;
}

interface DeleteTarget {
  deleteTargetId: string | null;
  deleteTargetVeltaMode?: 'pro';
}

const CLOSED: OpenMenu = { menuItem: null, anchor: null };
const NO_TARGET: DeleteTarget = { deleteTargetId: null, deleteTargetVeltaMode: undefined };

/** Which row's menu is open, and which chat waits for "delete" to be confirmed. */
export function useDrawerHistoryActions() {
  const [menu, setMenu] = useState(CLOSED);
  const [target, setTarget] = useState(NO_TARGET);
  // Passed as an initialiser, so one mark lives as long as the component.
  const [pressMark] = useState(createPressMark);
  return {
    ...menu,
    ...target,
    ...pressMark,
    longPressDelay: HISTORY_LONG_PRESS_MS,
    openMenu: (menuItem: ChatHistoryItem, anchor: DrawerHistoryAnchor) => {
      hapticHistoryLongPress();
      setMenu({ menuItem, anchor });
    },
    closeMenu: () => setMenu(CLOSED),
    // A null item or a blank id clears the target. Otherwise the id is kept as it came, untrimmed.
    setDeleteTarget: (item: ChatHistoryItem | null) =>
      setTarget(
        item?.chatId.trim()
          ? { deleteTargetId: item.chatId, deleteTargetVeltaMode: item.veltaMode === 'pro' ? 'pro' : undefined }
          : NO_TARGET,
      ),
    clearDeleteTarget: () => setTarget(NO_TARGET),
  };
}
