/** A stretch of a growing text, and the settled one before it. A piece needs no look at all that came before. */
export interface Stretch {
  before?: Stretch;
  text: string;
}

export interface TextSegment {
  kind: 'text';
  value: string;
  /** The end of `value`, where that is known in stretches. */
  readonly last?: Stretch;
}

/** Engines join long strings without a copy, until somebody reads the result: read its stretches instead. */
export function appendText(segment: TextSegment, text: string): TextSegment {
  const last: Stretch = { before: segment.last ?? { text: segment.value }, text };
  // Not listed with the other fields: segments of the same text are equal, however they came about.
  return Object.defineProperty({ kind: 'text', value: segment.value + text }, 'last', { value: last });
}

/** All that follows a stretch; nothing when the text that ends in `last` does not hold it. */
export function textBehind(stretch: Stretch, last: Stretch): string | undefined {
  let text = '';
  for (let part: Stretch | undefined = last; part !== stretch; part = part.before) {
    if (!part) return undefined;
    text = part.text + text;
  }
  return text;
}

export const isBlankText = ({ last, value }: TextSegment): boolean =>
  !last?.text.trim() && !last?.before?.text.trim() && !value.trim();
