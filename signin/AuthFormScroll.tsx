import { createContext, type ReactNode, use, useEffect, useRef, useState } from 'react';
import { type LayoutRectangle, ScrollView, StyleSheet, View } from 'react-native';

import { clamp } from '@/service/utils/clamp';
import { useKeyboardHeight } from '@/service/utils/useKeyboardHeight';

const GAP = 12;

const InUseContext = createContext<(place: LayoutRectangle) => void>(() => {});

/** The field that a person fills in, with its button. Belongs right inside the scroll view. */
export const FormPartInUse = ({ children }: { children: ReactNode }) => {
  const report = use(InUseContext);
  return <View onLayout={({ nativeEvent }) => report(nativeEvent.layout)}>{children}</View>;
};

interface AuthFormScrollProps {
  paddingTop?: number;
  paddingBottom: number;
  children: ReactNode;
}

/** Scrolls where the window is too small for the form, and keeps the part in use above an open keyboard. */
export function AuthFormScroll({ paddingTop, paddingBottom, children }: AuthFormScrollProps) {
  const scroll = useRef<ScrollView>(null);
  const keyboardHeight = useKeyboardHeight();
  const [height, setHeight] = useState(0);
  const [inUse, setInUse] = useState({ top: 0, bottom: 0 });
  const lacking = inUse.bottom + GAP - (height - keyboardHeight);
  // On a phone on its side not even that part fits: then its field counts.
  const offset = keyboardHeight > 0 ? clamp(lacking, 0, inUse.top) : 0;

  useEffect(() => {
    if (height > 0) scroll.current?.scrollTo({ y: offset });
  }, [height, offset]);

  return (
    <InUseContext value={(part) => setInUse({ top: part.y, bottom: part.y + part.height })}>
      <ScrollView
        ref={scroll}
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        contentContainerStyle={[styles.content, { paddingTop, paddingBottom: paddingBottom + keyboardHeight }]}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="none"
        showsVerticalScrollIndicator={false}
        bounces={false}
        automaticallyAdjustKeyboardInsets={false}
        style={styles.scroll}
      >
        {children}
      </ScrollView>
    </InUseContext>
  );
}

const styles = StyleSheet.create({ content: { flexGrow: 1 }, scroll: { overflow: 'visible' } });
