import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { Animated, Modal, Pressable, StyleSheet, Text, View } from 'react-native';

import { ToastLayer } from '@/service/toast/ToastLayer';
import { useLatest } from '@/service/utils/useLatest';
import { Backdrop } from '@/shell/ui-kit/Backdrop';
import { CloseIcon } from '@/shell/ui-kit/icons';
import { MODAL_SUPPORTED_ORIENTATIONS } from '@/shell/ui-kit/Modal';
import { WindowShield } from '@/shell/ui-kit/PressShield';

import { createSheetMotion } from './sheetMotion';

interface QuintaraAccountSheetProps {
  visible: boolean;
  /** The person asks to close; the sheet goes when `visible` says so. */
  onClose: () => void;
  /** The sheet has gone. */
  onClosed?: () => void;
  title: string;
  /** Stands between the title and the close button. */
  headerExtra?: ReactNode;
  closeLabel: string;
  showOtherBroker?: boolean;
  otherBrokerLabel?: string;
  comingSoonLabel?: string;
  onPressOtherBroker?: () => void;
  isDark: boolean;
  bottomInset: number;
  /** Drawn above the sheet, in its window. */
  overlay?: ReactNode;
  children?: ReactNode;
}

const LIGHT = {
  sheet: '#FAFAFC',
  handle: '#D9DBE2',
  title: '#292D36',
  close: '#ECEEF2',
  cross: '#777D89',
  row: '#FFFFFF',
  rowBorder: '#EEF0F4',
  rowText: '#5C6370',
  badge: 'rgba(0,0,0,0.055)',
  badgeText: 'rgba(31,35,45,0.48)',
};

const DARK: typeof LIGHT = {
  sheet: '#20232A',
  handle: '#3A404C',
  title: '#E6E9F0',
  close: '#333945',
  cross: '#BAC1CE',
  row: '#272A31',
  rowBorder: '#30343D',
  rowText: '#BAC1CE',
  badge: 'rgba(255,255,255,0.08)',
  badgeText: 'rgba(230,233,240,0.56)',
};

const takeTouch = () => true;

/** Keeps the window for as long as the sheet is in sight. */
function useSheetMotion({ visible, onClose, onClosed }: QuintaraAccountSheetProps) {
  const latest = useLatest({ onClose, onClosed });
  const [motion] = useState(() => createSheetMotion(() => latest.current.onClose()));
  const [mounted, setMounted] = useState(visible);
  if (visible && !mounted) setMounted(true);

  const leave = useEffectEvent(() => {
    if (!mounted) return;
    motion.close(() => {
      setMounted(false);
      latest.current.onClosed?.();
    });
  });
  useEffect(() => {
    if (visible) motion.open();
    else leave();
  }, [visible, motion]);

  return { motion, mounted };
}

/** The bottom sheet in which accounts are chosen. */
export function QuintaraAccountSheet(props: QuintaraAccountSheetProps) {
  const { onClose, title, headerExtra, closeLabel, isDark, bottomInset, overlay, children } = props;
  const { showOtherBroker = true, otherBrokerLabel, comingSoonLabel, onPressOtherBroker } = props;
  const { motion, mounted } = useSheetMotion(props);
  const colors = isDark ? DARK : LIGHT;
  if (!mounted) return null;

  return (
    <Modal
      visible
      transparent
      aria-label={title}
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      supportedOrientations={MODAL_SUPPORTED_ORIENTATIONS}
      onRequestClose={() => onClose()}
    >
      <View className="flex-1 justify-end overflow-hidden">
        <Animated.View style={[StyleSheet.absoluteFill, styles.mask, { opacity: motion.maskOpacity }]}>
          <Backdrop onPress={onClose} className="flex-1" />
        </Animated.View>
        <Animated.View
          style={[
            styles.sheet,
            { backgroundColor: colors.sheet, paddingBottom: 24 + bottomInset },
            { transform: [{ translateY: motion.offset }] },
          ]}
        >
          <View testID="account-sheet-header" {...motion.panHandlers}>
            {/* A touch that nobody takes goes to the system window, and the header is never asked about its moves. */}
            <View className="pt-2.5 pb-3.5 select-none" onStartShouldSetResponder={takeTouch}>
              <View className="mb-3 h-1 w-8 self-center rounded-full" style={{ backgroundColor: colors.handle }} />
              <View className="flex-row items-center gap-2">
                <Text role="heading" className="flex-1 font-geist-semibold text-[17px]" style={{ color: colors.title }}>
                  {title}
                </Text>
                {headerExtra}
                <Pressable
                  role="button"
                  aria-label={closeLabel}
                  hitSlop={8}
                  onPress={() => onClose()}
                  className="size-8 items-center justify-center rounded-full active:opacity-70"
                  style={{ backgroundColor: colors.close }}
                >
                  <CloseIcon size={16} color={colors.cross} />
                </Pressable>
              </View>
            </View>
          </View>
          {children}
          {showOtherBroker && (
            <Pressable
              role="button"
              aria-disabled
              onPress={() => onPressOtherBroker?.()}
              className="mt-2.5 flex-row items-center gap-3 rounded-2xl border px-4 py-3.5"
              style={{ backgroundColor: colors.row, borderColor: colors.rowBorder }}
            >
              <Text numberOfLines={1} className="flex-1 font-geist-medium text-sm" style={{ color: colors.rowText }}>
                {otherBrokerLabel}
              </Text>
              <View className="rounded-full px-2 py-1" style={{ backgroundColor: colors.badge }}>
                <Text className="font-geist-medium text-[11px]" style={{ color: colors.badgeText }}>
                  {comingSoonLabel}
                </Text>
              </View>
            </Pressable>
          )}
        </Animated.View>
        {overlay}
      </View>
      <WindowShield isOpen={props.visible} />
      <ToastLayer />
    </Modal>
  );
}

const styles = StyleSheet.create({
  mask: { backgroundColor: 'rgba(0,0,0,0.4)' },
  sheet: {
    width: '100%',
    maxWidth: 560,
    // In a low window the header stays in reach, and a scrolling content gives way.
    maxHeight: '92%',
    alignSelf: 'center',
    paddingHorizontal: 20,
    borderTopLeftRadius: 24,
    borderTopRightRadius: 24,
  },
});
