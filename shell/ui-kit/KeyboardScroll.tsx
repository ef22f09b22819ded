import { createContext, type ReactNode, type RefObject, use, useEffect, useRef, useState } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';

import { clamp } from '@/service/utils/clamp';
import { useKeyboardHeight } from '@/service/utils/useKeyboardHeight';

const GAP = 12;

const ScrollContext = createContext<{ scroll?: RefObject<ScrollView | null>; height: number }>({ height: 0 });

/** Has room for an open keyboard, and keeps a `PartInUse` above it. */
export function KeyboardScroll({ children, ...props }: ScrollViewProps) {
  const scroll = useRef<ScrollView>(null);
  const keyboardHeight = useKeyboardHeight();
  const [height, setHeight] = useState(0);
  return (
    <ScrollContext value={{ scroll, height }}>
      <ScrollView
        ref={scroll}
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        keyboardShouldPersistTaps="handled"
        {...props}
      >
        {children}
        <View style={{ height: keyboardHeight }} />
      </ScrollView>
    </ScrollContext>
  );
}

/** The field that a person fills in, with its button. Belongs right inside the scroll view. */
export function PartInUse({ isInUse = true, children }: { isInUse?: boolean; children: ReactNode }) {
  const { scroll, height } = use(ScrollContext);
  const keyboardHeight = useKeyboardHeight();
  const [place, setPlace] = useState({ y: 0, height: 0 });
  const lacking = place.y + place.height + GAP - (height - keyboardHeight);
  // On a phone on its side not even that part fits: then its field counts.
  const offset = isInUse && height > 0 && keyboardHeight > 0 ? clamp(lacking, 0, place.y) : 0;

  useEffect(() => scroll?.current?.scrollTo({ y: offset }), [scroll, offset]);

  return <View onLayout={({ nativeEvent }) => setPlace(nativeEvent.layout)}>{children}</View>;
}
