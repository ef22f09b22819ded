import { useLayoutEffect, useRef } from 'react';
import { Text } from 'react-native';

import type { MeasuredTextProps, TextLine } from './textLines';

/** The browser tells no lines: the characters that stand as low as the last one are the last line. */
function readLastLine(element: HTMLElement): TextLine | undefined {
  const characters = element.firstChild;
  const text = characters?.textContent;
  if (!characters || !text) return undefined;
  const range = document.createRange();
  const boxFrom = (start: number) => {
    range.setStart(characters, start);
    range.setEnd(characters, text.length);
    return range.getBoundingClientRect();
  };
  let start = text.length - 1;
  const { height } = boxFrom(start);
  while (start > 0 && boxFrom(start - 1).height < height * 1.5) start -= 1;
  const line = boxFrom(start);
  const origin = element.getBoundingClientRect();
  return { x: line.left - origin.left, y: line.top - origin.top, width: line.width, height };
}

export function MeasuredText({ onLastLine, ...text }: MeasuredTextProps) {
  const element = useRef<Text>(null);
  useLayoutEffect(() => {
    if (element.current) onLastLine(readLastLine(element.current as unknown as HTMLElement));
  }, [text.children, onLastLine]);
  return <Text {...text} ref={element} />;
}
