import { createContext, use, useEffect, useState } from 'react';
import { View, type ViewProps } from 'react-native';

import type { RowLayout } from './rowLayout';

export const RowLayoutContext = createContext<RowLayout | null>(null);
const RaiseCellContext = createContext<(isRaised: boolean) => void>(() => {});

export const RAISED = { zIndex: 1000, elevation: 1000 } as const;

/** Holds one row of the conversation. What is drawn over neighbouring rows needs a raised cell. */
export function MessageCell({ style, cellKey, index, ...props }: ViewProps & { cellKey: string; index: number }) {
  const layout = use(RowLayoutContext);
  useEffect(() => () => layout?.undraw(cellKey), [layout, cellKey]);
  const [isRaised, setRaised] = useState(false);
  return (
    <RaiseCellContext value={setRaised}>
      <View
        {...props}
        collapsable={false}
        onLayout={({ nativeEvent }) => layout?.measure(cellKey, index, nativeEvent.layout.height)}
        style={[style, { overflow: 'visible' }, isRaised && RAISED]}
      />
    </RaiseCellContext>
  );
}

export function useRaisedCell(isRaised: boolean) {
  const raise = use(RaiseCellContext);
  useEffect(() => {
    raise(isRaised);
    return () => raise(false);
  }, [raise, isRaised]);
}
