/*
 * Draws one chat of the drawer history as a pressable line with its title and, if pinned, a pin.
 * It holds no state of its own: selection, pin and open menu come in as props, and touches go out
 * through the handlers.
 */
import { Pressable, Text } from 'react-native';

import type { ChatHistoryItem } from '@/chat/engine/historyRows';
import { currentChoice } from '@/platform/accessibility';

import { DrawerHistoryPinIcon } from '../icons';
import { drawerHistoryItemStyles as styles } from '../styles';

/** How long a row must be held until its menu opens. */
export const HISTORY_LONG_PRESS_MS = 520;

interface DrawerHistoryListItemProps {
  item: ChatHistoryItem;
  selected?: boolean;
  pinned?: boolean;
  /** Its menu is open. */
  actionOpen?: boolean;
  /**
   * When false, no long press handler is passed at all. Pressable then treats a long hold as a
   * normal press, which an empty handler would prevent.
   */
  longPressEnabled?: boolean;
  onPress: () => void;
  onPressIn?: () => void;
  onLongPress?: () => void;
}

export function DrawerHistoryListItem({
  item,
  selected = false,
  pinned = false,
  actionOpen = false,
  longPressEnabled = true,
  onPress,
  onPressIn,
  onLongPress,
}: DrawerHistoryListItemProps) {
  // A selected row gets the highlight alone. A row under the finger or with its menu open gets the
  // pressed style too, so it keeps that look after the finger lifts.
  return (
    <Pressable
      role="button"
      {...currentChoice(selected)}
      android_disableSound
      delayLongPress={HISTORY_LONG_PRESS_MS}
      onPress={onPress}
      onPressIn={onPressIn}
      onLongPress={longPressEnabled ? onLongPress : undefined}
      style={({ pressed }) => [
        styles.row,
        (selected || pressed || actionOpen) && styles.highlighted,
        (pressed || actionOpen) && styles.pressed,
      ]}
    >
      <Text
        numberOfLines={1}
        ellipsizeMode="tail"
        allowFontScaling={false}
        style={[styles.title, selected && styles.titleSelected]}
      >
        {item.title}
      </Text>
      {pinned && <DrawerHistoryPinIcon size={13} color="#000000" />}
    </Pressable>
  );
}
