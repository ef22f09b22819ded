import type { OnBackPress } from './backButton';
import { platformControls } from './controls';

const handlers: (() => boolean)[] = [];

function press() {
  for (const handler of [...handlers].reverse()) {
    if (handler()) return;
  }
}

if (typeof window !== 'undefined') {
  platformControls().back = press;
  window.addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !event.defaultPrevented) press();
  });
}

export const onBackPress: OnBackPress = (handler) => {
  handlers.push(handler);
  return () => {
    const index = handlers.indexOf(handler);
    if (index >= 0) handlers.splice(index, 1);
  };
};
