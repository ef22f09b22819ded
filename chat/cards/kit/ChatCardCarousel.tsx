import clsx from 'clsx';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';

import { CHAT_CARD_CAROUSEL } from './styles';

interface ChatCardCarouselProps {
  children?: ReactNode;
  gap?: number;
  scrollClassName?: string;
  /** How far the track reaches past the text column on each side. The first card still lines up with the text. */
  edgeInset?: number;
  contentPaddingTop?: number;
  contentPaddingBottom?: number;
}

/** A sideways track of cards, all as tall as the tallest. */
export function ChatCardCarousel({
  children,
  gap = 12,
  scrollClassName,
  edgeInset = 28,
  contentPaddingTop = 0,
  contentPaddingBottom = 0,
}: ChatCardCarouselProps) {
  const hasInset = edgeInset > 0;
  return (
    <View style={hasInset && { marginLeft: -edgeInset, marginRight: -edgeInset }}>
      <ScrollView
        horizontal
        tabIndex={0}
        directionalLockEnabled
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        className={clsx(CHAT_CARD_CAROUSEL.scrollXWithoutBar, scrollClassName)}
        contentContainerStyle={{
          flexDirection: 'row',
          alignItems: 'stretch',
          gap,
          paddingTop: contentPaddingTop,
          paddingBottom: contentPaddingBottom,
          ...(hasInset && { paddingLeft: edgeInset, paddingRight: edgeInset }),
        }}
      >
        {children}
      </ScrollView>
    </View>
  );
}
