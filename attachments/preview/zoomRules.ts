import type { ImageSize } from '../remoteImage';

const CLOSING_DISTANCE = 110;
const CLOSING_SPEED = 800;

/** The largest box of the picture's shape within the window; the window itself when the shape is unknown. */
export function fitToWindow(natural: ImageSize, window: ImageSize): ImageSize {
  const { width, height } = window;
  const ratio = natural.width / natural.height;
  const isKnown = [natural.width, natural.height, width, height, ratio].every((size) => size > 0 && size < Infinity);
  if (!isKnown) return { width, height };
  return width / ratio > height ? { width: height * ratio, height } : { width, height: width / ratio };
}

/** The zoom at which the picture shows at its natural size. */
export const maxZoomOf = (natural: ImageSize, box: ImageSize) => Math.max(1, natural.width / box.width || 1);

export function limitZoom(zoom: number, maxZoom: number) {
  'worklet';
  return Math.max(1, Math.min(maxZoom, zoom));
}

/** Along one side: a picture moves only as far as it reaches beyond the window. */
export function limitOffset(offset: number, pictureLength: number, windowLength: number) {
  'worklet';
  const reach = Math.max(0, (pictureLength - windowLength) / 2);
  return Math.max(-reach, Math.min(reach, offset));
}

/** The offset that keeps a point, measured from the window's middle, under the fingers while the zoom grows. */
export function offsetAroundFocus(offset: number, focus: number, growth: number) {
  'worklet';
  return focus + (offset - focus) * growth;
}

/** Whether a pull downwards has been far or fast enough to close the picture. */
export function isClosingSwipe(distance: number, speed: number) {
  'worklet';
  return distance > CLOSING_DISTANCE || (distance > 0 && speed > CLOSING_SPEED);
}
