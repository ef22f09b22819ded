import { Fragment } from 'react';
import { View } from 'react-native';

import type { CropLayout } from './cropMath';

const MARK_LENGTH = 24;
const MARK_WIDTH = 3;
const CORNERS = [
  ['left', 'top'],
  ['right', 'top'],
  ['left', 'bottom'],
  ['right', 'bottom'],
] as const;

/** Darkens what will be cut away, and marks the square that stays. */
export const CropFrame = ({ layout: { cropX, cropY, cropSize } }: { layout: CropLayout }) => (
  <View pointerEvents="none" className="absolute inset-0">
    <View className="absolute inset-x-0 top-0 bg-black/75" style={{ height: cropY }} />
    <View className="absolute inset-x-0 bottom-0 bg-black/75" style={{ top: cropY + cropSize }} />
    <View className="absolute left-0 bg-black/75" style={{ top: cropY, width: cropX, height: cropSize }} />
    <View className="absolute right-0 bg-black/75" style={{ top: cropY, left: cropX + cropSize, height: cropSize }} />
    <View
      testID="crop-frame"
      className="absolute"
      style={{ left: cropX, top: cropY, width: cropSize, height: cropSize }}
    >
      <View className="absolute inset-0 border border-white/50" />
      {[1, 2].map((third) => (
        <Fragment key={third}>
          <View className="absolute inset-x-0 h-px bg-white/20" style={{ top: (cropSize * third) / 3 }} />
          <View className="absolute inset-y-0 w-px bg-white/20" style={{ left: (cropSize * third) / 3 }} />
        </Fragment>
      ))}
      {CORNERS.map(([side, end]) => {
        const outside = { [side]: -MARK_WIDTH, [end]: -MARK_WIDTH };
        return (
          <Fragment key={side + end}>
            <View className="absolute bg-white" style={[outside, { width: MARK_LENGTH, height: MARK_WIDTH }]} />
            <View className="absolute bg-white" style={[outside, { width: MARK_WIDTH, height: MARK_LENGTH }]} />
          </Fragment>
        );
      })}
    </View>
  </View>
);
