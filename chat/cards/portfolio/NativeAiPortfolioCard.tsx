import { LinearGradient } from 'expo-linear-gradient';
import { memo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { AI_PORTFOLIO_PAGE_URL } from '../cardSettings';
import { useNativeCardContext } from '../context';
import { styles as shadows } from '../kit/styles';
import { useChatCardClick } from '../tracking';
import { PortfolioChart, type PortfolioProps } from './PortfolioChart';
import { PortfolioSymbolRow } from './PortfolioSymbolRow';

/** A portfolio that the assistant proposes, with its back-test and its holdings. */
export const NativeAiPortfolioCard = memo(function NativeAiPortfolioCard({ blockId, data, userId }: PortfolioProps) {
  const { t, onAiPortfolioPress, onOpenUrl } = useNativeCardContext();
  const reportClick = useChatCardClick();
  const { title, description, portfolioDetails } = data;

  function explore() {
    reportClick('explore', { target: AI_PORTFOLIO_PAGE_URL });
    (onAiPortfolioPress ?? onOpenUrl)?.(AI_PORTFOLIO_PAGE_URL);
  }

  return (
    <View className="my-4 w-full rounded-[22px] border border-black/10 bg-white/82" style={shadows.aiPortfolio.frame}>
      <View className="gap-1 border-b border-line p-4">
        <Text className="text-[16px] leading-[22px] font-bold text-ink">{title}</Text>
        {description ? <Text className="text-[12px] leading-[18px] text-ink-soft">{description}</Text> : null}
      </View>
      <PortfolioChart blockId={blockId} data={data} userId={userId} />
      <View className="border-t border-line px-4">
        {portfolioDetails.map(({ symbol, percentage }, index) => (
          <PortfolioSymbolRow
            key={`${symbol} ${index}`}
            symbol={symbol}
            percentage={percentage}
            isLast={index === portfolioDetails.length - 1}
          />
        ))}
      </View>
      <View className="border-t border-line p-4">
        <Pressable role="button" className="active:opacity-90" onPress={explore}>
          <LinearGradient colors={['#000', '#222']} style={styles.explore}>
            <Text className="text-[14.4px] font-bold text-white">{t('card.ai_portfolio.explore')}</Text>
          </LinearGradient>
        </Pressable>
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  explore: { height: 48, alignItems: 'center', justifyContent: 'center', borderRadius: 14 },
});
