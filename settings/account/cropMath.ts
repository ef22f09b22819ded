export interface Size {
  width: number;
  height: number;
}

/** The square that is cut out, and the picture's box at zoom 1, both in points of the gesture area. */
export interface CropLayout {
  cropX: number;
  cropY: number;
  cropSize: number;
  baseX: number;
  baseY: number;
  baseW: number;
  baseH: number;
}

/** The box is moved, then scaled about its own centre. */
export interface CropView {
  scale: number;
  translateX: number;
  translateY: number;
}

const FRAME_FRACTION = 0.72;
export const MIN_ZOOM = 1;
export const MAX_ZOOM = 4;
export const SPRING_CONFIG = { damping: 20, stiffness: 200 };
export const OVERSCROLL_DAMPING = 0.3;

/** At zoom 1 the picture's shorter side just covers the frame. One of unknown size gets an empty box. */
export function layOutCrop(area: Size, natural: Size): CropLayout {
  const cropSize = Math.round(Math.min(area.width, area.height) * FRAME_FRACTION);
  const frame = {
    cropSize,
    cropX: Math.floor((area.width - cropSize) / 2),
    cropY: Math.floor((area.height - cropSize) / 2),
  };
  if (!natural.width || !natural.height || !area.height) return { ...frame, baseX: 0, baseY: 0, baseW: 0, baseH: 0 };
  const ratio = natural.width / natural.height;
  const baseW = Math.round(ratio >= 1 ? cropSize * ratio : cropSize);
  const baseH = Math.round(ratio >= 1 ? cropSize : cropSize / ratio);
  const baseX = Math.round((area.width - baseW) / 2);
  const baseY = Math.round((area.height - baseH) / 2);
  return { ...frame, baseX, baseY, baseW, baseH };
}

/** The offsets between which the picture covers the frame. */
export function getBoundsWorklet(
  zoom: number,
  baseW: number,
  baseH: number,
  baseX: number,
  baseY: number,
  cropX: number,
  cropY: number,
  cropSize: number,
) {
  'worklet';
  if (baseW === 0 || baseH === 0) return { minX: 0, maxX: 0, minY: 0, maxY: 0 };
  const offsetX = (baseW * (1 - zoom)) / 2;
  const offsetY = (baseH * (1 - zoom)) / 2;
  return {
    minX: cropX + cropSize - baseX - baseW + offsetX,
    maxX: cropX - baseX - offsetX,
    minY: cropY + cropSize - baseY - baseH + offsetY,
    maxY: cropY - baseY - offsetY,
  };
}

export function clampWorklet(value: number, min: number, max: number) {
  'worklet';
  return min > max ? (min + max) / 2 : Math.min(max, Math.max(min, value));
}

/** Beyond its limits the picture follows the finger only in part. */
export function resistWorklet(offset: number, min: number, max: number) {
  'worklet';
  if (offset < min) return min + (offset - min) * OVERSCROLL_DAMPING;
  return offset > max ? max + (offset - max) * OVERSCROLL_DAMPING : offset;
}

/** What the frame shows, in the picture's own pixels. */
export function cropRectangle(layout: CropLayout, { scale, translateX, translateY }: CropView, natural: Size) {
  const along = (cropStart: number, baseStart: number, baseLength: number, offset: number, pixels: number) => {
    const shownLength = baseLength * scale;
    const shownStart = baseStart + offset + (baseLength * (1 - scale)) / 2;
    const origin = Math.round(Math.max(0, ((cropStart - shownStart) / shownLength) * pixels));
    return { origin, length: Math.min(Math.round((layout.cropSize / shownLength) * pixels), pixels - origin) };
  };
  const x = along(layout.cropX, layout.baseX, layout.baseW, translateX, natural.width);
  const y = along(layout.cropY, layout.baseY, layout.baseH, translateY, natural.height);
  return { originX: x.origin, originY: y.origin, width: x.length, height: y.length };
}
