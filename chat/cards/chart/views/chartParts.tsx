import clsx from 'clsx';
import type { ReactNode } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View, type ViewProps } from 'react-native';

import { lineIcon } from '@/shell/ui-kit/icons';

import type { Translate } from '../../context';
import type { ChartCardItem } from '../chartItems';
import type { LegendEntry } from '../nativeLegend';

const ExpandIcon = lineIcon('M14 10l7-7M15 3h6v6M10 14l-7 7M9 21H3v-6', { size: 14, strokeWidth: 2.4 });

/** The rules above and below a chart, and the room between them. */
export function ChartFrame({ children, ...view }: ViewProps & { children: ReactNode }) {
  return (
    <View className="my-3 w-full border-chat-rule py-4" style={styles.rules} {...view}>
      {children}
    </View>
  );
}

export function ChartExpandButton({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      hitSlop={10}
      onPress={() => onPress()}
      className="size-7 items-center justify-center rounded-full active:bg-line"
    >
      <ExpandIcon color="rgba(17,20,24,0.45)" />
    </Pressable>
  );
}

interface ChartTabsProps {
  labels: string[];
  active: number;
  onPress: (index: number) => void;
}

export function ChartTabs({ labels, active, onPress }: ChartTabsProps) {
  return (
    <ScrollView horizontal role="tablist" showsHorizontalScrollIndicator={false} style={styles.strip}>
      <View className="flex-row gap-4">
        {labels.map((label, index) => (
          <Pressable key={index} role="tab" aria-selected={index === active} hitSlop={6} onPress={() => onPress(index)}>
            <Text
              className={clsx(
                'text-[14px] leading-5',
                index === active ? 'font-extrabold text-chart-ink' : 'font-bold text-chart-muted',
              )}
            >
              {label}
            </Text>
            <View className={clsx('mt-1 h-0.5 rounded-full', index === active && 'bg-chart-ink opacity-70')} />
          </Pressable>
        ))}
      </View>
    </ScrollView>
  );
}

export function LegendRow({ entries }: { entries: LegendEntry[] }) {
  return (
    <ScrollView horizontal tabIndex={0} showsHorizontalScrollIndicator={false} style={styles.strip}>
      <View className="h-6 flex-row items-center gap-3">
        {entries.map(({ name, color }, index) => (
          <View key={index} className="flex-row items-center gap-1.5">
            <View className="size-2 rounded-[2px]" style={{ backgroundColor: color }} />
            <Text className="text-[12px] font-bold text-chart-muted">{name}</Text>
          </View>
        ))}
      </View>
    </ScrollView>
  );
}

export const ChartSubtitle = ({ text }: { text?: string }) =>
  text ? <Text className="text-[13px] leading-[18px] font-semibold text-chart-muted">{text}</Text> : null;

export function ChartFootnotes({ item: { notes, sources }, t }: { item: ChartCardItem; t: Translate }) {
  const lines = sources.length > 0 ? [...notes, t('card.chart.source', { value: sources.join('; ') })] : notes;
  if (lines.length === 0) return null;
  return (
    <View className="mt-2 gap-0.5">
      {lines.map((line, index) => (
        <Text key={index} className="text-[11px] leading-4 text-chart-faint">
          {line}
        </Text>
      ))}
    </View>
  );
}

export function ChartNotice({ text, action }: { text: string; action?: { label: string; onPress: () => void } }) {
  return (
    <View className="my-3 w-full flex-row items-center gap-3 rounded-2xl border border-line bg-black/2 px-4 py-3">
      <Text className="flex-1 text-[13px] leading-[18px] font-semibold text-chart-muted">{text}</Text>
      {action && (
        <Pressable
          role="button"
          hitSlop={8}
          onPress={() => action.onPress()}
          className="rounded-full border border-line bg-surface px-3 py-1.5 active:opacity-70"
        >
          <Text className="text-[12px] font-bold text-chart-accent">{action.label}</Text>
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  rules: { borderTopWidth: StyleSheet.hairlineWidth, borderBottomWidth: StyleSheet.hairlineWidth },
  strip: { flexGrow: 0, flexShrink: 0 },
});
