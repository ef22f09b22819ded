import { type ReactNode, useState } from 'react';
import { ScrollView } from 'react-native';

/** The part of a dialog that scrolls where the window is too low for it, so that the buttons stay in view. */
export function DialogBody({ children }: { children: ReactNode }) {
  const [room, setRoom] = useState(0);
  const [height, setHeight] = useState(0);
  return (
    <ScrollView
      className="grow-0"
      tabIndex={height > room + 1 ? 0 : undefined}
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height)}
      onContentSizeChange={(_width, contentHeight) => setHeight(contentHeight)}
    >
      {children}
    </ScrollView>
  );
}
