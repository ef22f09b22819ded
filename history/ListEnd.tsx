import { ActivityIndicator, Text, View } from 'react-native';

import { useTranslation } from '@/i18n/useTranslation';

import { drawerMenuStyles as styles } from './styles';

interface ListEndProps {
  hasMore: boolean;
  isLoading?: boolean;
  /** A page did not come. It is asked for again by itself. */
  hasFailed?: boolean;
}

/** As high without a sign: a list that shrank would report its end again after each page that failed. */
export function ListEnd({ hasMore, isLoading = false, hasFailed = false }: ListEndProps) {
  const { t } = useTranslation('chat');
  return (
    <View style={hasMore || isLoading || hasFailed ? styles.footer : styles.footerAtEnd}>
      {isLoading && <ActivityIndicator size="small" color="#161616" />}
      {hasFailed && !isLoading && (
        <Text role="status" style={styles.footerText}>
          {t('requestFailed')}
        </Text>
      )}
    </View>
  );
}
