import { Pressable, StyleSheet, Text, View } from 'react-native';

import { ERROR_BORDER, INK, INK_MUTE, SANS, white } from '../look';
import type { VeltaProOption } from '../questions';

interface VeltaProChoiceCardProps {
  option: VeltaProOption;
  selected: boolean;
  compact?: boolean;
  hasError?: boolean;
  onSelect: (value: string) => void;
}

/** One option of a question with a single answer. */
export function VeltaProChoiceCard({
  option,
  selected,
  compact = false,
  hasError = false,
  onSelect,
}: VeltaProChoiceCardProps) {
  const look = {
    minHeight: compact ? 46 : 54,
    borderColor: hasError ? ERROR_BORDER : white(selected ? 0.42 : 0.1),
    backgroundColor: white(selected ? 0.11 : 0.04),
  };
  return (
    <Pressable
      role="radio"
      aria-checked={selected}
      accessibilityState={{ selected }}
      onPress={() => onSelect(option.value)}
      style={[styles.card, look]}
    >
      <View style={[styles.mark, { borderColor: white(selected ? 0.9 : 0.32) }]}>
        {selected && <View style={styles.dot} />}
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={1} allowFontScaling={false} style={styles.title}>
          {option.title}
        </Text>
        {option.subtitle ? (
          <Text allowFontScaling={false} style={styles.subtitle}>
            {option.subtitle}
          </Text>
        ) : null}
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  card: {
    flexGrow: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 13,
    paddingVertical: 8,
    borderRadius: 18,
    borderWidth: 1,
  },
  mark: { width: 16, height: 16, alignItems: 'center', justifyContent: 'center', borderRadius: 8, borderWidth: 1 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: INK },
  texts: { flex: 1 },
  title: { fontFamily: SANS.semibold, fontSize: 12, lineHeight: 17, color: INK },
  subtitle: { fontFamily: SANS.regular, fontSize: 10.8, lineHeight: 15, color: INK_MUTE },
});
