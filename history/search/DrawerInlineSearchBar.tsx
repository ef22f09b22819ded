import { useEffect, useRef } from 'react';
import { Pressable, Text, TextInput, View } from 'react-native';

import { useLocaleStore } from '@/i18n/localeStore';
import { SearchIcon } from '@/shell/ui-kit/icons';
import { getTextInputCaretColors } from '@/signin/tokens';

import { drawerInlineSearchStyles as styles } from '../styles';
import { historySearchTexts } from './searchTexts';

const MUTED = '#999999';

interface DrawerInlineSearchBarProps {
  query: string;
  onChange: (query: string) => void;
  onSubmit: () => void;
  onCancel: () => void;
  /** In milliseconds. A field that takes the focus while its screen still moves loses the keyboard again. */
  focusDelay?: number;
}

export function DrawerInlineSearchBar(props: DrawerInlineSearchBarProps) {
  const { query, onChange, onSubmit, onCancel, focusDelay = 120 } = props;
  const texts = historySearchTexts(useLocaleStore((state) => state.locale));
  const field = useRef<TextInput>(null);
  useEffect(() => {
    const timer = setTimeout(() => field.current?.focus(), focusDelay);
    return () => clearTimeout(timer);
  }, [focusDelay]);

  return (
    <View style={styles.bar}>
      <SearchIcon color={MUTED} />
      <TextInput
        ref={field}
        value={query}
        onChangeText={onChange}
        onSubmitEditing={onSubmit}
        accessibilityLabel={texts.search}
        placeholder={texts.search}
        placeholderTextColor={MUTED}
        returnKeyType="search"
        autoCorrect={false}
        autoCapitalize="none"
        clearButtonMode="never"
        {...getTextInputCaretColors()}
        className="font-geist outline-none"
        style={styles.input}
      />
      <Pressable role="button" hitSlop={8} onPress={onCancel} className="active:opacity-60">
        <Text className="font-geist-medium" style={styles.cancel}>
          {texts.cancel}
        </Text>
      </Pressable>
    </View>
  );
}
