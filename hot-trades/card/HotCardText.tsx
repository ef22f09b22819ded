import clsx from 'clsx';
import { StyleSheet, Text, View } from 'react-native';

import { headlineStyle } from '@/home/typography';
import { useLocaleStore } from '@/i18n/localeStore';

import { HOT_CARD_TITLE_MAX_LINES, HOT_GLASS_META_TAG, HOT_STOCK_CHIP_BORDER_RADIUS } from '../cardConstants';
import type { HotCard, HotCardStock } from '../hotCards';
import { HotCardPostTime } from './HotCardPostTime';
import { HotTradesGlassSurface } from './HotTradesGlassSurface';

const StockChip = ({ stock }: { stock: HotCardStock }) => (
  <HotTradesGlassSurface borderRadius={HOT_STOCK_CHIP_BORDER_RADIUS} insetTopHighlight>
    <View className="flex-row items-center gap-1.5 px-2.5 py-[5px]">
      <Text className="font-geist-extrabold text-[11px] uppercase tracking-[0.3px] text-white">{stock.ticker}</Text>
      <View className="h-[9px] w-px bg-white/25" />
      <Text className={clsx('font-geist-bold text-[11px]', stock.up ? 'text-up-on-dark' : 'text-down-on-dark')}>
        {stock.change}
      </Text>
    </View>
  </HotTradesGlassSurface>
);

/** Category and time at the top of the card, headline and stocks at its foot. */
export function HotCardText({ card }: { card: HotCard }) {
  const locale = useLocaleStore((state) => state.locale);
  return (
    <View style={styles.column}>
      <View className="mb-auto flex-row flex-wrap items-center gap-1.5">
        <HotTradesGlassSurface preset={HOT_GLASS_META_TAG} borderRadius={11}>
          <Text className="px-[9px] py-[5px] font-geist-bold text-[10px] uppercase tracking-[0.6px] text-white">
            {card.tag}
          </Text>
        </HotTradesGlassSurface>
        {/* A new time gets a new clock: by the old one it could lie in the future. */}
        <HotCardPostTime
          key={card.releaseTimeMs}
          releaseTimeMs={card.releaseTimeMs}
          numberOfLines={1}
          className={clsx(
            'font-geist-semibold text-[10px] tracking-[0.3px]',
            card.coverImageUrl ? 'text-white/85' : 'text-black/65',
          )}
        />
      </View>
      {card.title_interactive !== '' && (
        <Text numberOfLines={HOT_CARD_TITLE_MAX_LINES} style={[headlineStyle(locale), styles.title]}>
          {card.title_interactive}
        </Text>
      )}
      <View className="mb-3 flex-row flex-wrap gap-1.5">
        {card.stocks.map((stock) => (
          <StockChip key={stock.symbol} stock={stock} />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  column: { flex: 1, justifyContent: 'flex-end', pointerEvents: 'none' },
  title: {
    color: '#FFFFFF',
    includeFontPadding: false,
    textShadowColor: 'rgba(0,0,0,0.32)',
    textShadowOffset: { width: 0, height: 2 },
    textShadowRadius: 18,
  },
});
