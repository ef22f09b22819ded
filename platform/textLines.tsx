import { Text, type TextProps } from 'react-native';

/** Measured from the upper left corner of the text's view. */
export interface TextLine {
  x: number;
  y: number;
  width: number;
  height: number;
  /** How many there are, where the width is not exact. */
  characters?: number;
}

export interface MeasuredTextProps extends Omit<TextProps, 'children' | 'onTextLayout'> {
  children: string;
  /** Called after each layout; without a line when the text is empty. */
  onLastLine: (line: TextLine | undefined) => void;
}

/** A text that tells where its last line stands. */
export function MeasuredText({ onLastLine, ...text }: MeasuredTextProps) {
  return (
    <Text
      {...text}
      onTextLayout={({ nativeEvent }) => {
        const line = nativeEvent.lines.at(-1);
        onLastLine(line && { ...line, characters: line.text.length });
      }}
    />
  );
}
