import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

import type { RowRect } from './QuintaraPaperScreenFx';

/** The size of the card and the place of its account row. A layout that changes neither draws nothing again. */
export function useCardMeasures() {
  const [size, setSize] = useState({ w: 0, h: 0 });
  const [row, setRow] = useState<RowRect>();

  function measureCard({ nativeEvent: { layout } }: LayoutChangeEvent) {
    if (layout.width !== size.w || layout.height !== size.h) setSize({ w: layout.width, h: layout.height });
  }
  function measureRow({ nativeEvent: { layout } }: LayoutChangeEvent) {
    if (layout.y !== row?.y || layout.height !== row.height) setRow({ y: layout.y, height: layout.height });
  }
  return { size, row, measureCard, measureRow };
}

export type CardMeasures = ReturnType<typeof useCardMeasures>;
