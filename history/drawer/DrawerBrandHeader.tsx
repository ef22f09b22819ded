/*
 * Draws the top bar of the drawer: fixed brand texts on the left and a round search button on the
 * right. It holds no search logic, as a tap goes straight to the caller's handler.
 */
import { Pressable, Text, View } from 'react-native';

import { useLocaleStore } from '@/i18n/localeStore';
import { SearchIcon } from '@/shell/ui-kit/icons';

import { historySearchTexts } from '../search/searchTexts';

export function DrawerBrandHeader({ onPressSearch }: { onPressSearch: () => void }) {
  // The selector takes the locale alone, so other changes in the store do not redraw the header.
  // The locale is needed just for the spoken name of the icon button, which has no text.
  const locale = useLocaleStore((state) => state.locale);
  return (
    <View className="flex-row items-center justify-between border-b border-line px-6 pb-3.5 pt-4">
      <View className="shrink gap-0.5">
        <Text
          role="heading"
          allowFontScaling={false}
          className="font-geist-bold text-[17.28px] leading-[22px] text-black"
        >
          Velta AI
        </Text>
        <Text allowFontScaling={false} numberOfLines={1} className="font-geist text-[11.5px] leading-4 text-ink-mute">
          Think it. Velta trades it.
        </Text>
      </View>
      <Pressable
        role="button"
        accessibilityLabel={historySearchTexts(locale).search}
        onPress={onPressSearch}
        className="-mr-2 size-10 items-center justify-center rounded-full border border-line bg-surface"
        style={({ pressed }) => pressed && { transform: [{ scale: 0.94 }] }}
      >
        <SearchIcon size={17} color="#000000" />
      </Pressable>
    </View>
  );
}
