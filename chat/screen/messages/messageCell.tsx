import { createContext, use, useEffect, useState } from 'react';
import { View, type ViewProps } from 'react-native';

const RaiseCellContext = createContext<(isRaised: boolean) => void>(() => {});

export const RAISED = { zIndex: 1000, elevation: 1000 } as const;

/** Holds one row of the conversation. What is drawn over neighbouring rows needs a raised cell. */
export function MessageCell({ style, ...props }: ViewProps) {
  const [isRaised, setRaised] = useState(false);
  return (
    <RaiseCellContext value={setRaised}>
      <View {...props} style={[style, { overflow: 'visible' }, isRaised && RAISED]} />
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
