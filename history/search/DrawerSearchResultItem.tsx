import { Pressable, Text, View } from 'react-native';

import { TextBreak } from '@/platform/accessibility';

import { DRAWER_SEARCH_ITEM, drawerSearchResultStyles as styles } from '../styles';
import type { HistorySearchResult } from './searchService';

interface DrawerSearchResultItemProps {
  result: HistorySearchResult;
  onPress: () => void;
}

export function DrawerSearchResultItem({ result, onPress }: DrawerSearchResultItemProps) {
  const title = result.title?.trim() || result.name?.trim() || '…';
  const snippet = result.description?.trim() || title;
  return (
    <Pressable
      role="button"
      accessibilityLabel={`${title}. ${snippet}`}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.rowPressed]}
    >
      <Text numberOfLines={1} ellipsizeMode="tail" style={styles.title}>
        {title}
      </Text>
      <TextBreak />
      <View style={styles.snippetBox}>
        <Text numberOfLines={DRAWER_SEARCH_ITEM.snippetLines} ellipsizeMode="tail" style={styles.snippet}>
          {snippet}
        </Text>
      </View>
    </Pressable>
  );
}
