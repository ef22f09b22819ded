import { useState } from 'react';
import { ActivityIndicator, type LayoutRectangle, View } from 'react-native';

import { MeasuredText, type TextLine } from '@/platform/textLines';

import { PROMPT_INPUT_FONT_SIZE, PROMPT_INPUT_LINE_HEIGHT } from '../promptRules';

const SIZE = 20;
const FIELD_PADDING = 4;
const GAP = 6;
/** A field may draw its text wider than the measured copy: each character gets room for the widest script. */
const CHARACTER_WIDTH = PROMPT_INPUT_FONT_SIZE * 0.92;

function processingSpinnerPosition(line?: TextLine) {
  if (!line) return { left: FIELD_PADDING, top: FIELD_PADDING };
  const width = Math.max(line.width, (line.characters ?? 0) * CHARACTER_WIDTH);
  return {
    left: FIELD_PADDING + line.x + width + GAP,
    top: FIELD_PADDING + line.y + Math.max(0, (line.height - SIZE) / 2),
  };
}

interface ProcessingSpinnerProps {
  text: string;
  color: string;
}

/** Stands after the last character while the final text is awaited. */
export function ProcessingSpinner({ text, color }: ProcessingSpinnerProps) {
  const [position, setPosition] = useState<{ left: number; top: number }>();
  const [field, setField] = useState<LayoutRectangle>();
  // Full lines and scrolled texts must not carry it out of the field.
  const right = (field?.width ?? Infinity) - SIZE;
  const bottom = (field?.height ?? Infinity) - SIZE;
  return (
    <View
      className="absolute inset-0"
      style={{ pointerEvents: 'none' }}
      onLayout={({ nativeEvent }) => setField(nativeEvent.layout)}
    >
      <View className="absolute inset-x-0 top-0 p-1 opacity-0" aria-hidden>
        <MeasuredText
          allowFontScaling={false}
          className="font-geist"
          style={{ fontSize: PROMPT_INPUT_FONT_SIZE, lineHeight: PROMPT_INPUT_LINE_HEIGHT }}
          onLastLine={(line) => setPosition(processingSpinnerPosition(line))}
        >
          {text}
        </MeasuredText>
      </View>
      {position && (
        <View
          className="absolute"
          style={{ left: Math.min(position.left, right), top: Math.min(position.top, bottom) }}
        >
          <ActivityIndicator size={SIZE} color={color} />
        </View>
      )}
    </View>
  );
}
