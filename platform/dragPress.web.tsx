import { useRef } from 'react';

import type * as phone from './dragPress';

const DRAG_DISTANCE = 6;

/** What is dragged stays under the mouse, so the browser ends each drag with a click on it. */
export const NoPressAfterDrag: typeof phone.NoPressAfterDrag = function NoPressAfterDrag({ children }) {
  const start = useRef({ x: 0, y: 0 });
  return (
    <div
      style={{ display: 'contents' }}
      onPointerDownCapture={({ clientX, clientY }) => (start.current = { x: clientX, y: clientY })}
      onClickCapture={(event) => {
        const travelled = Math.hypot(event.clientX - start.current.x, event.clientY - start.current.y);
        // A click by key has no count and no place.
        if (event.detail > 0 && travelled > DRAG_DISTANCE) event.stopPropagation();
      }}
    >
      {children}
    </div>
  );
};
