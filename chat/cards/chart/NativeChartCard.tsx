/*
 * Draws the charts that a chat answer refers to, with tabs when there are several and a full
 * screen on demand. The hook turns `params` into one of four states, and the card has a view for
 * each. Once the charts are ready, `Charts` holds the chosen tab for both the inline chart and the
 * full screen, so a tab chosen in one is also the active one in the other.
 */
import { memo, useState } from 'react';
import { View } from 'react-native';

import { keyboard } from '@/platform/keyboard';

import { type Translate, useNativeCardContext } from '../context';
import { type ChartCardItem, chartTabLabels } from './chartItems';
import { extractNativeLegend } from './nativeLegend';
import { useChartCardItems } from './useChartCardItems';
import { ChartBody } from './views/ChartBody';
import { ChartFullscreen } from './views/ChartFullscreen';
import { ChartExpandButton, ChartFrame, ChartNotice, ChartTabs } from './views/chartParts';
import { ChartSkeleton } from './views/ChartSkeleton';

/** The charts that an answer names; `params` is the raw text of its marker. */
export const NativeChartCard = memo(function NativeChartCard({ params }: { params: string }) {
  const { t, chatId } = useNativeCardContext();
  const state = useChartCardItems(params, chatId, t, { native: true });
  switch (state.status) {
    case 'loading':
      return <ChartSkeleton label={t('card.chart.loading')} />;
    case 'empty':
      return <ChartNotice text={t('card.chart.empty')} />;
    case 'error':
      return (
        <ChartNotice text={t('card.chart.failed')} action={{ label: t('card.chart.retry'), onPress: state.retry }} />
      );
    case 'ready':
      // `Charts` is mounted in this state alone, so passing through another state forgets the
      // chosen tab and closes the full screen.
      return <Charts items={state.items} t={t} />;
  }
});

function Charts({ items, t }: { items: ChartCardItem[]; t: Translate }) {
  // Stays undefined until a tab is chosen, which is how `immediate` below tells the first drawing
  // from a later switch.
  const [chosen, setChosen] = useState<number>();
  const [isExpanded, setIsExpanded] = useState(false);
  // The items may become fewer after a choice: with index 3 chosen and two items left, the last
  // one, index 1, is shown.
  const active = Math.min(chosen ?? 0, items.length - 1);
  const item = items[active];
  const labels = chartTabLabels(items);
  // Asked of all items and not just the active one, so `reserveLegend` does not change from tab to
  // tab.
  const hasLegend = items.some(({ option }) => extractNativeLegend(option).entries.length > 0);

  function expand() {
    // The keyboard would cover the sheet.
    keyboard.dismiss();
    setIsExpanded(true);
  }

  return (
    <ChartFrame>
      {items.length > 1 && (
        <View className="mr-8 mb-2.5">
          <ChartTabs labels={labels} active={active} onPress={setChosen} />
        </View>
      )}
      {item && (
        <ChartBody
          key={item.key}
          item={item}
          t={t}
          showTitle={items.length === 1}
          immediate={chosen !== undefined}
          reserveLegend={hasLegend}
        />
      )}
      <View className="absolute top-3 right-0">
        <ChartExpandButton label={t('card.chart.expand')} onPress={expand} />
      </View>
      {isExpanded && (
        <View className="absolute size-0 overflow-hidden" pointerEvents="box-none">
          <ChartFullscreen
            items={items}
            labels={labels}
            active={active}
            onActiveChange={setChosen}
            onClose={() => setIsExpanded(false)}
            t={t}
          />
        </View>
      )}
    </ChartFrame>
  );
}
