import { Pressable, ScrollView, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { currentChoice } from '@/platform/accessibility';
import { SHEET_MAX_WIDTH, useContentFrame } from '@/shell/ui-kit/contentFrame';

import { SettingsOverlay } from './SettingsOverlay';
import { settingsModalShadow } from './tokens';

interface SettingsOption<Value extends string = string> {
  value: Value;
  label: string;
}

interface SettingsOptionSheetProps<Value extends string> {
  visible: boolean;
  title: string;
  options: readonly SettingsOption<Value>[];
  value: Value;
  onClose: () => void;
  /** Also for the current option. The sheet stays until the screen hides it. */
  onSelect: (value: Value) => void;
  scrollable?: boolean;
}

const SIDE_MARGIN = 18;
const BOTTOM_MARGIN = 20;
const LARGEST_SHARE_OF_HEIGHT = 0.7;

export function SettingsOptionSheet<Value extends string>({
  visible,
  title,
  options,
  value,
  onClose,
  onSelect,
  scrollable,
}: SettingsOptionSheetProps<Value>) {
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const { left, right } = useContentFrame(SHEET_MAX_WIDTH, 'window');
  const place = {
    marginLeft: left + SIDE_MARGIN,
    marginRight: right + SIDE_MARGIN,
    marginBottom: Math.max(bottom, BOTTOM_MARGIN) + BOTTOM_MARGIN,
    maxHeight: scrollable ? height * LARGEST_SHARE_OF_HEIGHT : undefined,
  };
  const content = (
    <View className="gap-2 p-[18px]">
      <Text role="heading" className="mb-1.5 font-geist-bold text-[16px] text-ink">
        {title}
      </Text>
      {options.map((option) => (
        <Pressable
          key={option.value}
          role="button"
          aria-label={option.label}
          {...currentChoice(option.value === value)}
          onPress={() => onSelect(option.value)}
          className="min-h-12 flex-row items-center justify-between rounded-[14px] bg-sunken px-4 active:opacity-70"
        >
          <Text className="shrink font-geist-bold text-[14.4px] text-ink">{option.label}</Text>
          {option.value === value && <Text className="text-[16px] font-bold text-up">✓</Text>}
        </Pressable>
      ))}
    </View>
  );
  return (
    <SettingsOverlay visible={visible} name={title} onDismiss={onClose} style={{ justifyContent: 'flex-end' }}>
      <View className="overflow-hidden rounded-[24px] bg-surface" style={[settingsModalShadow, place]}>
        {scrollable ? <ScrollView>{content}</ScrollView> : content}
      </View>
    </SettingsOverlay>
  );
}
