import { useMemo, useState } from 'react';
import { Text, View } from 'react-native';

import type { Translate } from '../../context';
import type { ChartCardItem } from '../chartItems';
import { extractNativeLegend } from '../nativeLegend';
import { CHART_HEIGHT, LARGE_CHART_HEIGHT } from '../stylingKit';
import { ChartFootnotes, ChartSubtitle, LegendRow } from './chartParts';
import { ChartView } from './ChartView';

interface ChartBodyProps {
  item: ChartCardItem;
  t: Translate;
  showTitle: boolean;
  immediate: boolean;
  /** Keeps the legend's row even when it is empty, so that the plot starts at the same height on every tab. */
  reserveLegend: boolean;
}

export function ChartBody({ item, t, showTitle, immediate, reserveLegend }: ChartBodyProps) {
  const { option, entries } = useMemo(() => extractNativeLegend(item.option), [item.option]);
  const [hasFailed, setHasFailed] = useState(false);
  if (hasFailed) return null;

  return (
    <View>
      {showTitle || item.subtitle ? (
        <View className="gap-1" style={{ marginBottom: reserveLegend ? 20 : 8 }}>
          {showTitle && (
            <Text className="min-h-5 pr-9 text-[16px] leading-5 font-extrabold text-chart-title">{item.title}</Text>
          )}
          <ChartSubtitle text={item.subtitle} />
        </View>
      ) : null}
      {reserveLegend && <View className="h-6">{entries.length > 0 && <LegendRow entries={entries} />}</View>}
      <ChartView
        label={item.title}
        option={option}
        height={item.large ? LARGE_CHART_HEIGHT : CHART_HEIGHT}
        immediate={immediate}
        onError={() => setHasFailed(true)}
      />
      <ChartFootnotes item={item} t={t} />
    </View>
  );
}
