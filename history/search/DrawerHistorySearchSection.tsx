import { ActivityIndicator, FlatList, Text, View } from 'react-native';

import { useLocaleStore } from '@/i18n/localeStore';
import { useTranslation } from '@/i18n/useTranslation';

import { ListEnd } from '../ListEnd';
import {
  drawerMenuStyles,
  drawerSearchResultStyles,
  drawerSearchSectionLabelStyles,
  drawerSectionLabelStyles,
} from '../styles';
import { DrawerSearchResultItem } from './DrawerSearchResultItem';
import type { HistorySearchResult } from './searchService';
import { historySearchTexts } from './searchTexts';

interface DrawerHistorySearchSectionProps {
  query: string;
  results: HistorySearchResult[];
  hasMore: boolean;
  error: string | null;
  isWaiting?: boolean;
  showEmpty: boolean;
  /** The next page did not come. */
  hasNextFailed?: boolean;
  onLoadMore: () => void;
  onSelect: (result: HistorySearchResult) => void;
}

/** What the search has found, or why there is nothing to show. */
export function DrawerHistorySearchSection(props: DrawerHistorySearchSectionProps) {
  const { query, results, hasMore, error, isWaiting, showEmpty, hasNextFailed, onLoadMore, onSelect } = props;
  const { t } = useTranslation('chat');
  const locale = useLocaleStore((state) => state.locale);
  if (!query.trim()) return null;

  const label = (
    <View style={drawerSearchSectionLabelStyles.wrapper}>
      <Text role="heading" allowFontScaling={false} style={drawerSectionLabelStyles.label}>
        {t('historyTitle')}
      </Text>
    </View>
  );
  const hint = error ?? (showEmpty ? historySearchTexts(locale).noHits : null);
  if (hint !== null) {
    return (
      <View style={[drawerMenuStyles.list, drawerMenuStyles.content]}>
        {label}
        <Text role="status" style={drawerSearchResultStyles.hint}>
          {hint}
        </Text>
      </View>
    );
  }
  if (isWaiting) return <ActivityIndicator color="#161616" style={{ marginTop: 40 }} />;
  if (results.length === 0) return null;
  return (
    <FlatList
      data={results}
      keyExtractor={({ module, id }, index) => `${module}-${id}-${index}`}
      renderItem={({ item }) => <DrawerSearchResultItem result={item} onPress={() => onSelect(item)} />}
      ListHeaderComponent={label}
      ListFooterComponent={<ListEnd hasMore={hasMore} hasFailed={hasNextFailed} />}
      onEndReached={() => {
        if (hasMore) onLoadMore();
      }}
      onEndReachedThreshold={0.25}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
      style={drawerMenuStyles.list}
      contentContainerStyle={drawerMenuStyles.content}
    />
  );
}
