import { platformControls } from './controls';
import type { KeyboardFacility } from './keyboard';

const showListeners = new Set<(height: number, top: number) => void>();
const hideListeners = new Set<() => void>();
let height = 0;

function setHeight(next: number | undefined) {
  const before = height;
  height = next ?? 0;
  if (height > 0 && height !== before)
    showListeners.forEach((listener) => listener(height, window.innerHeight - height));
  if (height === 0 && before > 0) hideListeners.forEach((listener) => listener());
}

const dismiss = () => {
  const field = document.activeElement;
  if (field instanceof HTMLElement) field.blur();
  setHeight(0);
};

if (typeof window !== 'undefined') {
  const controls = platformControls();
  setHeight(controls.keyboardHeight);
  // A test writes the height like any other field; the listeners learn of it here.
  Object.defineProperty(controls, 'keyboardHeight', { configurable: true, get: () => height, set: setHeight });
  // As on the phone, a button takes no focus from the field that holds the keyboard open.
  window.addEventListener(
    'mousedown',
    (event) => {
      if (height > 0 && event.target instanceof Element && event.target.closest('[role="button"]'))
        event.preventDefault();
    },
    { capture: true },
  );
  window.addEventListener('focusout', (event) => {
    // Going from one field to the next keeps a keyboard open.
    if (!(event.relatedTarget instanceof HTMLInputElement || event.relatedTarget instanceof HTMLTextAreaElement)) {
      setHeight(0);
    }
  });
}

const listen = <T>(listeners: Set<T>, listener: T) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};

export const keyboard: KeyboardFacility = {
  isVisible: () => height > 0,
  height: () => height,
  dismiss,
  onShow: (listener) => listen(showListeners, listener),
  onHide: (listener) => listen(hideListeners, listener),
  onMove: (listener) => {
    const stops = [listen(showListeners, listener), listen(hideListeners, () => listener(0))];
    return () => stops.forEach((stop) => stop());
  },
};

/** Here "on-drag" takes every scroll for a drag, and the field would lose the focus on its way into view. */
export const DISMISS_ON_DRAG_ONLY = 'none';
