import { memo, useState } from 'react';
import { Text, View } from 'react-native';

import { useNativeCardContext } from '../context';
import { Pulse } from '../kit/Pulse';
import { BACKTEST_TIMEFRAMES, mapBackTestPoints } from './backTests';
import { NativeBackTestChart } from './NativeBackTestChart';
import { NativeSelector } from './NativeSelector';
import { returnText } from './percentTexts';
import type { AiPortfolioCardData } from './portfolioData';
import { useBackTest } from './useBackTest';

export interface PortfolioProps {
  blockId: string;
  data: AiPortfolioCardData;
  userId: string;
}

/** What the portfolio would have returned, as a figure and a line. */
export const PortfolioChart = memo(function PortfolioChart({ blockId, data, userId }: PortfolioProps) {
  const { t } = useNativeCardContext();
  const { timeframe, isLoading, backTest, handleChange } = useBackTest(blockId, userId, data.portfolioDetails);
  // Measured, or a narrow phone would cut off the end of the line, which is its newest part.
  const [width, setWidth] = useState<number>();
  const timeframes = BACKTEST_TIMEFRAMES.map(({ value, label }) => ({ value, label: t(label, { ns: 'selector' }) }));

  return (
    <View className="gap-6 p-4">
      <View className="flex-row items-center justify-between gap-2">
        <View className="shrink flex-row flex-wrap items-center gap-x-2">
          <Text className="text-[16px] font-bold text-ink">{t('card.backtest_return')}</Text>
          <Text className="text-[16px] font-bold text-brand">{returnText(backTest?.profitPercent)}</Text>
        </View>
        <NativeSelector
          name={t('card.backtest_return')}
          value={timeframe}
          options={timeframes}
          onChange={handleChange}
        />
      </View>
      <View onLayout={({ nativeEvent: { layout } }) => layout.width > 0 && setWidth(layout.width)}>
        {isLoading ? (
          <Pulse from={1} to={0.5} periodMs={2000}>
            <View testID="back-test-placeholder" aria-busy className="h-[180px] rounded-md bg-sunken" />
          </Pulse>
        ) : (
          <NativeBackTestChart points={mapBackTestPoints(backTest)} width={width} />
        )}
      </View>
    </View>
  );
});
