import { clampWorklet, cropRectangle, getBoundsWorklet, layOutCrop, resistWorklet } from './cropMath';

const AREA = { width: 375, height: 600 };
const PHOTO = { width: 4000, height: 3000 };

test('the shorter side of a picture covers the frame, and only the longer one can move', () => {
  const { baseW, baseH, baseX, baseY, cropX, cropY, cropSize } = layOutCrop(AREA, PHOTO);
  expect([cropSize, cropX, cropY, baseW, baseH, baseX, baseY]).toEqual([270, 52, 165, 360, 270, 8, 165]);
  const bounds = (zoom: number) => getBoundsWorklet(zoom, baseW, baseH, baseX, baseY, cropX, cropY, cropSize);
  expect(bounds(1)).toEqual({ minX: -46, maxX: 44, minY: 0, maxY: 0 });
  expect(bounds(2)).toEqual({ minX: -226, maxX: 224, minY: -135, maxY: 135 });
  expect(layOutCrop(AREA, { width: 3000, height: 4000 })).toMatchObject({ baseW: 270, baseH: 360 });
  expect(layOutCrop(AREA, { width: 0, height: 0 })).toMatchObject({ baseW: 0, baseH: 0 });
});

test('beyond a limit the picture follows in part, and limits that cross meet in the middle', () => {
  expect([-110, 5, 110].map((offset) => resistWorklet(offset, -10, 10))).toEqual([-40, 5, 40]);
  expect([clampWorklet(9, 0, 4), clampWorklet(9, 3, 1)]).toEqual([4, 2]);
});

test.each([
  [375, 1, 0, [489, 0, 3000, 3000]],
  [375, 4, 0, [1622, 1125, 750, 750]],
  [376, 1, 0, [488, 0, 3003, 3000]],
  // Still springing back from beyond an edge.
  [375, 1, 60, [0, 0, 3000, 3000]],
  [375, 1, -64, [1200, 0, 2800, 3000]],
])('area %d wide, zoom %d, moved by %d: crops %j', (width, scale, translateX, rectangle) => {
  const layout = layOutCrop({ ...AREA, width }, PHOTO);
  expect(Object.values(cropRectangle(layout, { scale, translateX, translateY: 0 }, PHOTO))).toEqual(rectangle);
});
