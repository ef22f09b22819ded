import { EventEmitter } from 'node:events';

import type { Device } from './Device';
import { applyStyles, type Box, createBox, sizeByText } from './layoutEngine';
import { SCREEN } from './screen';

export type Props = Record<string, any>;

export interface Frame {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** One state of a view, as React commits it. */
export interface ShadowNode {
  view: View;
  props: Props;
  children: ShadowNode[];
}

export const MODAL = 'RCTModalHostView';
const RAW_TEXT = 'RCTRawText';
const TEXTS = ['RCTText', 'RCTSelectableText', 'AndroidTextInput'];

/** A native view, as it stands after the last layout. */
export class View {
  node!: ShadowNode;
  parent?: View;
  children: View[] = [];
  props: Props = {};
  /** What animations have set past React. */
  animated: Props = {};
  layout: Frame = { x: 0, y: 0, width: 0, height: 0 };
  reportedLayout = '';
  scroll = { x: 0, y: 0 };

  constructor(
    readonly tag: number,
    readonly name: string,
    /** React's own handle, to which events go. */
    readonly instance: unknown,
  ) {}

  /** The view and its ancestors, from the inside out. */
  get line(): View[] {
    return [this, ...(this.parent?.line ?? [])];
  }

  get text() {
    return textOf(this.node);
  }
}

const textOf = ({ view, props, children }: ShadowNode): string =>
  view.name === RAW_TEXT ? props.text : children.map(textOf).join('');

function shiftOf({ props }: View, axis: 'translateX' | 'translateY', size: number) {
  const steps: Props[] = Array.isArray(props.transform) ? props.transform : [];
  return steps
    .map((step) => step[axis] ?? 0)
    .reduce((sum, shift) => sum + (typeof shift === 'string' ? (parseFloat(shift) * size) / 100 : shift), 0);
}

interface Happenings {
  props: [name: string, props: Props];
  mount: [view: View];
  unmount: [view: View];
  command: [view: View, name: string, values: any[]];
  event: [view: View, name: string, event: object];
}

/** The native half of the renderer: a tree of views, laid out after each change. */
export class ViewTree {
  /** Played libraries listen here for what their views are to do. */
  readonly happenings = new EventEmitter<Happenings>().setMaxListeners(0);
  /** Of views that have no description in JavaScript. */
  readonly descriptions: Record<string, { NativeProps: Record<string, string> }> = {};
  /** The newest one is on screen. */
  root = 1;
  dispatch?: (instance: unknown, name: string, event: object) => void;

  readonly #nodes = new WeakSet<object>();
  #roots: ShadowNode[] = [];
  #mounted = new Map<View, Box>();
  #isDirty = false;

  constructor(private readonly device: Device) {}

  createNode(view: View, allProps: Props, children: ShadowNode[]): ShadowNode {
    const props = Object.fromEntries(Object.entries(allProps).filter(([, value]) => value != null));
    this.happenings.emit('props', view.name, props);
    // To the app it is an empty object of its own engine, or worklets could not carry it.
    const node = Object.defineProperties(new this.device.js.Object(), {
      view: { value: view },
      props: { value: props },
      children: { value: [...children] },
    });
    this.#nodes.add(node);
    return node;
  }

  isNode = (value: unknown) => this.#nodes.has(value as object);

  commit(roots: ShadowNode[]) {
    this.#roots = roots;
    this.#change();
  }

  animate = ({ view }: ShadowNode, props: Props) => {
    view.animated = { ...view.animated, ...props };
    this.#change();
  };

  command = ({ view }: ShadowNode, name: string, values: unknown[]) =>
    this.device.later(() => this.happenings.emit('command', view, name, values));

  /** A native event of a view, named without "on": "Scroll". */
  emit(view: View, name: string, event: object = {}) {
    this.device.run(() => {
      this.happenings.emit('event', view, name, event);
      this.dispatch?.(view.instance, `top${name}`, this.device.own({ target: view.tag, ...event }));
    });
  }

  /** In the order of drawing. */
  all() {
    this.#layOut();
    return [...this.#mounted.keys()];
  }

  /** Where the view stands on the screen, after scrolling and shifts. */
  frame(target: View): Frame {
    this.#layOut();
    const frame = { ...target.layout, x: 0, y: 0 };
    for (const view of target.line) {
      if (view.name === MODAL) break;
      const { x, y, width, height } = view.layout;
      frame.x += x + shiftOf(view, 'translateX', width) - (view.parent?.scroll.x ?? 0);
      frame.y += y + shiftOf(view, 'translateY', height) - (view.parent?.scroll.y ?? 0);
    }
    return frame;
  }

  #change() {
    if (!this.#isDirty) this.device.later(() => this.#layOut());
    this.#isDirty = true;
  }

  #layOut() {
    if (!this.#isDirty) return;
    this.#isDirty = false;
    const before = this.#mounted;
    this.#mounted = new Map();
    const root = createBox();
    this.#roots.forEach((node, index) => root.insertChild(this.#build(node), index));
    root.calculateLayout(SCREEN.width, SCREEN.height);
    for (const [view, box] of this.#mounted) {
      this.#place(view, box);
      if (!before.has(view)) this.device.later(() => this.happenings.emit('mount', view));
    }
    for (const view of before.keys()) {
      if (!this.#mounted.has(view)) this.device.later(() => this.happenings.emit('unmount', view));
    }
    root.freeRecursive();
  }

  #build(node: ShadowNode, parent?: View): Box {
    const { view } = node;
    const { faults } = this.device;
    const box = createBox();
    this.#mounted.set(view, box);
    Object.assign(view, { node, parent, children: [], props: { ...node.props, ...view.animated } });
    applyStyles(box, view.name === MODAL ? { ...view.props, ...SCREEN } : view.props, (style) =>
      faults.add(`The layout engine refuses ${style} in ${view.name}`),
    );
    if (TEXTS.includes(view.name)) {
      sizeByText(box, view.props.text ?? view.text, view.props);
      return box;
    }
    for (const child of node.children) {
      if (child.view.name === RAW_TEXT) {
        faults.add(`Text outside <Text>: "${child.props.text}" in ${view.name}`);
      } else {
        box.insertChild(this.#build(child, view), view.children.length);
        view.children.push(child.view);
      }
    }
    return box;
  }

  #place(view: View, box: Box) {
    const { left, top, width, height } = box.getComputedLayout();
    const layout = { x: left || 0, y: top || 0, width: width || 0, height: height || 0 };
    view.layout = layout;
    if (!view.props.onLayout || view.reportedLayout === JSON.stringify(layout)) return;
    view.reportedLayout = JSON.stringify(layout);
    this.device.later(() => this.emit(view, 'Layout', { layout }));
  }
}
