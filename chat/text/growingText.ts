/** A stretch of a growing text that no later piece can change, and the one before it. */
export interface Stretch {
  before?: Stretch;
  text: string;
}

/** A growing text in parts, so that a piece needs no look at all that came before it. */
export interface GrowingText {
  settled: Stretch;
  tail: string;
}

export interface TextSegment {
  kind: 'text';
  value: string;
}

const parts = new WeakMap<TextSegment, GrowingText>();
const stretches = new WeakMap<TextSegment, Stretch>();

export const partsOf = (segment: TextSegment | undefined) => segment && parts.get(segment);

/** The same segment always gives the same stretch, by which a reader knows that it has seen it. */
function stretchOf(segment: TextSegment): Stretch {
  const own = parts.get(segment);
  const stretch = stretches.get(segment) ?? { before: own?.settled, text: own?.tail ?? segment.value };
  stretches.set(segment, stretch);
  return stretch;
}

/** Engines join long strings without a copy, until somebody reads the result: read its parts instead. */
export function appendText(segment: TextSegment, tail: string): TextSegment {
  const joined: TextSegment = { kind: 'text', value: segment.value + tail };
  parts.set(joined, { settled: stretchOf(segment), tail });
  return joined;
}

/** All that follows a stretch; nothing when the text does not hold it. */
export function textBehind(stretch: Stretch, { settled, tail }: GrowingText): string | undefined {
  let text = tail;
  for (let part: Stretch | undefined = settled; part !== stretch; part = part.before) {
    if (!part) return undefined;
    text = part.text + text;
  }
  return text;
}

export function isBlankText(segment: TextSegment): boolean {
  const own = parts.get(segment);
  return !own?.tail.trim() && !own?.settled.text.trim() && !segment.value.trim();
}
