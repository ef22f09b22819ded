import { useEffect, useMemo, useState } from 'react';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { absoluteFillObject } from '@/service/utils/absoluteFillObject';
import { Backdrop } from '@/shell/ui-kit/Backdrop';
import { CloseIcon } from '@/shell/ui-kit/icons';

import type { Translate } from '../../context';
import type { ChartCardItem } from '../chartItems';
import { buildExpandedOption } from '../expandedOption';
import { extractNativeLegend } from '../nativeLegend';
import { ChartFootnotes, ChartSubtitle, ChartTabs, LegendRow } from './chartParts';
import { ChartView } from './ChartView';

export interface ChartFullscreenProps {
  items: ChartCardItem[];
  labels: string[];
  /** An index past the end shows the last item. */
  active: number;
  onActiveChange: (index: number) => void;
  onClose: () => void;
  t: Translate;
}

const SLIDE_DISTANCE = 480;

/** The sheet with its backdrop. It slides in, and goes at once. */
export function ChartSheet(props: ChartFullscreenProps) {
  const { onClose } = props;
  const shown = useSharedValue(0);
  useEffect(() => shown.set(withTiming(1, { duration: 240, easing: Easing.out(Easing.cubic) })), [shown]);
  const fade = useAnimatedStyle(() => ({ opacity: shown.get() }));
  const slide = useAnimatedStyle(() => ({ transform: [{ translateY: (1 - shown.get()) * SLIDE_DISTANCE }] }));

  return (
    <View className="flex-1 justify-end overflow-hidden">
      <Animated.View style={[styles.backdrop, fade]}>
        <Backdrop onPress={onClose} className="flex-1" />
      </Animated.View>
      <Animated.View style={slide}>
        <ChartFullscreenContent {...props} />
      </Animated.View>
    </View>
  );
}

export function ChartFullscreenContent({ items, labels, active, onActiveChange, onClose, t }: ChartFullscreenProps) {
  const windowHeight = useWindowDimensions().height;
  const insets = useSafeAreaInsets();
  const [chartHeight, setChartHeight] = useState(0);
  const index = Math.min(active, items.length - 1);
  const item = items[index];
  const option = item?.option;
  const legend = useMemo(() => option && extractNativeLegend(buildExpandedOption(option)), [option]);
  if (!item || !legend) return null;

  return (
    <View
      role="dialog"
      aria-modal
      aria-label={item.title || t('card.chart.expand')}
      className="rounded-t-[20px] bg-surface px-4"
      style={{ height: Math.round(windowHeight * 0.6), paddingBottom: Math.max(insets.bottom, 12) + 8 }}
    >
      <View className="mt-2 mb-2.5 h-1 w-9 self-center rounded-full bg-line-strong" />
      <View className="mb-2 flex-row items-start gap-3">
        <View className="min-w-0 flex-1 gap-0.5 pt-1">
          <Text className="text-[18px] leading-6 font-extrabold text-chart-title">{item.title}</Text>
          <ChartSubtitle text={item.subtitle} />
        </View>
        <Pressable
          role="button"
          aria-label={t('card.chart.close')}
          hitSlop={10}
          onPress={() => onClose()}
          className="size-8 items-center justify-center rounded-full bg-sunken active:opacity-70"
        >
          <CloseIcon size={16} color="rgba(17,20,24,0.6)" />
        </Pressable>
      </View>
      {items.length > 1 && (
        <View className="mb-2">
          <ChartTabs labels={labels} active={index} onPress={onActiveChange} />
        </View>
      )}
      {legend.entries.length > 0 && <LegendRow entries={legend.entries} />}
      <View
        className="min-h-0 flex-1"
        onLayout={({ nativeEvent: { layout } }) => {
          if (layout.height >= 1) setChartHeight(Math.floor(layout.height));
        }}
      >
        {chartHeight > 0 && (
          <ChartView key={item.key} label={item.title} option={legend.option} height={chartHeight} immediate gestures />
        )}
      </View>
      <ChartFootnotes item={item} t={t} />
    </View>
  );
}

const styles = StyleSheet.create({ backdrop: { ...absoluteFillObject, backgroundColor: 'rgba(10,12,16,0.42)' } });
