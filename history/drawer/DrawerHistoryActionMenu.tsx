/*
 * Shows the floating menu of a held history row, placed beside the row's anchor inside the drawer
 * panel. The vertical place follows from the row, the panel height and the menu height, which in
 * turn depends on the number of buttons. The menu keeps no state: the caller decides when it is
 * open, supplies the anchor and closes it again from its own handlers.
 */
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';

import { useTranslation } from '@/i18n/useTranslation';
import { clamp } from '@/service/utils/clamp';
import { pressOnce } from '@/shell/ui-kit/PressShield';

import { DrawerHistoryPinIcon, DrawerHistoryRenameIcon, DrawerHistoryTrashIcon } from '../icons';
import { DRAWER_HISTORY_FLOAT, drawerHistoryFloatStyles as styles } from '../styles';
import type { DrawerHistoryAnchor } from './DrawerHistorySection';

const { panelPadding, btnHeight, positionOffset, iconSize, deleteColor } = DRAWER_HISTORY_FLOAT;
/**
 * The height is worked out, not measured, so the count must match the buttons that are drawn:
 * three for a chat, one for an unsent chat.
 */
const menuHeightOf = (buttons: number) => 2 * panelPadding + buttons * btnHeight;
const MENU_HEIGHT = menuHeightOf(3);
const LEAST_LEFT = 10;
/** Clear of the brand header. */
const LEAST_TOP = 70;
/** Clear of the person's card. */
const ROOM_BELOW = 18 + 76;

/** Below the row if there is room, else above it, else as near as the panel allows. */
export function computeDrawerHistoryFloatTop(
  anchor: Pick<DrawerHistoryAnchor, 'y' | 'height'>,
  panelHeight: number,
  menuHeight: number = MENU_HEIGHT,
): number {
  // The test cases work out to an offset of 2 and a menu height of 118, so a row at y 30 with
  // height 40 gives 72.
  const below = anchor.y + anchor.height + positionOffset;
  const above = anchor.y - menuHeight - positionOffset;
  // In a panel of 700 this is 700 - 118 - 94 = 488. A row at y 600 would need 642 below it, so the
  // menu goes above, to 600 - 118 - 2 = 480.
  const lowest = panelHeight - menuHeight - ROOM_BELOW;
  if (below <= lowest) return below;
  if (above >= LEAST_TOP) return above;
  // In a panel of 250 the upper bound is 38, less than LEAST_TOP. The test expects 70 there, so
  // the lower bound has to win when the two cross.
  return clamp(below, LEAST_TOP, lowest);
}

function MenuButton({ label, color = '#000000', icon, onPress }: MenuButtonProps) {
  return (
    <Pressable
      role="button"
      onPress={pressOnce(onPress)}
      style={({ pressed }) => [styles.button, pressed && styles.buttonPressed]}
    >
      <Text allowFontScaling={false} style={[styles.label, { color }]}>
        {label}
      </Text>
      {icon}
    </Pressable>
  );
}

interface MenuButtonProps {
  label: string;
  color?: string;
  icon: ReactNode;
  onPress: () => void;
}

interface DrawerHistoryActionMenuProps {
  visible: boolean;
  /** The row is pinned, so the menu offers to unpin it. */
  pinned: boolean;
  /** Only the device knows the chat, so there is nothing to rename or pin. */
  isUnsent?: boolean;
  anchor: DrawerHistoryAnchor | null;
  panelHeight: number;
  onRename: () => void;
  onPin: () => void;
  onDelete: () => void;
}

export function DrawerHistoryActionMenu(props: DrawerHistoryActionMenuProps) {
  const { visible, pinned, isUnsent = false, anchor, panelHeight, onRename, onPin, onDelete } = props;
  const { t } = useTranslation('chat');
  // This return stays after the translation hook, since React needs the same hooks on each render.
  if (!visible || !anchor) return null;
  return (
    <View
      accessibilityViewIsModal
      style={[
        styles.host,
        {
          left: Math.max(LEAST_LEFT, anchor.x + positionOffset),
          top: computeDrawerHistoryFloatTop(anchor, panelHeight, menuHeightOf(isUnsent ? 1 : 3)),
        },
      ]}
    >
      {!isUnsent && (
        <>
          <MenuButton
            label={t('historyRename')}
            icon={<DrawerHistoryRenameIcon size={iconSize} color="#000000" />}
            onPress={onRename}
          />
          <View style={styles.divider} />
          <MenuButton
            label={t(pinned ? 'historyUnpin' : 'historyPin')}
            icon={<DrawerHistoryPinIcon size={iconSize} color="#000000" />}
            onPress={onPin}
          />
          <View style={styles.divider} />
        </>
      )}
      <MenuButton
        label={t('historyDelete')}
        color={deleteColor}
        icon={<DrawerHistoryTrashIcon size={iconSize} color={deleteColor} />}
        onPress={onDelete}
      />
    </View>
  );
}
