import { type Config, Edge, Errata, Gutter, loadYoga, type Node, type Yoga } from 'yoga-layout/load';

export type Box = Node;
type Setter = (box: Box, value: any) => void;

const SIZES = ['width', 'height', 'minWidth', 'minHeight', 'maxWidth', 'maxHeight', 'aspectRatio'];
const SHARES = ['flex', 'flexGrow', 'flexShrink', 'flexBasis'];
const SPREAD = ['space-between', 'space-around', 'space-evenly'];
const ALIGN = ['auto', 'flex-start', 'center', 'flex-end', 'stretch', 'baseline', ...SPREAD];
/** In the order of the engine's own numbers. */
const CHOICES = {
  flexDirection: ['column', 'column-reverse', 'row', 'row-reverse'],
  justifyContent: ['flex-start', 'center', 'flex-end', ...SPREAD],
  alignItems: ALIGN,
  alignSelf: ALIGN,
  alignContent: ALIGN,
  flexWrap: ['nowrap', 'wrap', 'wrap-reverse'],
  overflow: ['visible', 'hidden', 'scroll'],
  display: ['flex', 'none', 'contents'],
};
const POSITIONS = ['static', 'relative', 'absolute'];
const SIDES = {
  Top: Edge.Top,
  Bottom: Edge.Bottom,
  Left: Edge.Left,
  Right: Edge.Right,
  Start: Edge.Start,
  End: Edge.End,
};
const AXES = { Horizontal: Edge.Horizontal, Vertical: Edge.Vertical };
const FLOW = {
  '': Edge.All,
  Inline: Edge.Horizontal,
  Block: Edge.Vertical,
  InlineStart: Edge.Start,
  InlineEnd: Edge.End,
};

const setterOf = (style: string) => `set${style.charAt(0).toUpperCase()}${style.slice(1)}` as 'setFlex';

const SETTERS: Record<string, Setter> = {
  gap: (box, value) => box.setGap(Gutter.All, value),
  rowGap: (box, value) => box.setGap(Gutter.Row, value),
  columnGap: (box, value) => box.setGap(Gutter.Column, value),
  position: (box, value) => box.setPositionType(POSITIONS.indexOf(value)),
};
for (const style of [...SIZES, ...SHARES]) SETTERS[style] = (box, value) => box[setterOf(style)](value);
for (const [style, values] of Object.entries(CHOICES)) {
  SETTERS[style] = (box, value) => box[setterOf(style)](values.indexOf(value));
}
for (const [side, edge] of Object.entries({ ...SIDES, ...AXES, ...FLOW })) {
  SETTERS[`margin${side}`] = (box, value) => box.setMargin(edge, value);
  SETTERS[`padding${side}`] = (box, value) => box.setPadding(edge, value);
  SETTERS[`border${side}Width`] = (box, value) => box.setBorder(edge, value);
  if (side in AXES) continue;
  SETTERS[side in FLOW ? `inset${side}` : side.toLowerCase()] = (box, value) => box.setPosition(edge, value);
}

let yoga: Yoga;
let config: Config;

/** The phone's own layout engine, set as React Native sets it. */
export async function loadLayoutEngine() {
  yoga = await loadYoga();
  config = yoga.Config.create();
  config.setErrata(Errata.All);
}

export const createBox = () => yoga.Node.create(config);

export function applyStyles(box: Box, props: Record<string, unknown>, onRefused: (style: string) => void) {
  for (const [style, value] of Object.entries(props)) {
    try {
      if (value != null) SETTERS[style]?.(box, value);
    } catch {
      onRefused(`${style}: ${value}`);
    }
  }
}

const LETTER_WIDTH = 0.52;

/** There are no fonts here: the size of a text is an estimate. */
export function sizeByText(box: Box, text: string, { fontSize = 14, lineHeight, numberOfLines }: Record<string, any>) {
  const length = text.length * fontSize * LETTER_WIDTH;
  box.setMeasureFunc((room) => {
    const width = Number.isNaN(room) ? length : Math.min(room, length);
    const lines = Math.min(numberOfLines || Infinity, Math.max(1, Math.ceil(length / (width || 1))));
    return { width, height: lines * (lineHeight ?? fontSize * 1.2) };
  });
}
