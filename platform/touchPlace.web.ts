import type { Place } from './touchPlace';

let place: Place | undefined;

export const lastTouchPlace = () => place;

// In a browser, the root view hears nothing of the windows above it.
if (typeof window !== 'undefined') {
  window.addEventListener('pointerdown', ({ clientX, clientY }) => (place = { x: clientX, y: clientY }), true);
}

export const noteTouch = () => {};
