import type { Play } from '../../device/libraries';
import { KEYBOARD_HEIGHT } from '../../device/screen';
import { MODAL, type View } from '../../device/ViewTree';

const within = (room: number, offset: number) => Math.max(0, Math.min(offset, room));

/** Modal windows, text fields and scroll views. */
const play: Play = ({ views, keyboard }) => {
  function focus(field?: View) {
    if (keyboard.field === field) return;
    if (keyboard.field) views.emit(keyboard.field, 'Blur');
    keyboard.field = field;
    if (field) views.emit(field, 'Focus');
  }

  function blur(field: View) {
    if (keyboard.field !== field) return;
    focus(undefined);
    keyboard.moveTo(0);
  }

  function scroll(view: View, x: number, y: number) {
    const content = view.children.at(-1);
    if (!content) return;
    const { width, height } = views.frame(content);
    const inset = view.parent?.props.contentInsetBottom ?? 0;
    view.scroll = { x: within(width - view.layout.width, x), y: within(height + inset - view.layout.height, y) };
    views.emit(view, 'Scroll', {
      contentOffset: view.scroll,
      contentSize: { width, height },
      layoutMeasurement: view.layout,
      contentInset: { top: 0, bottom: 0, left: 0, right: 0 },
    });
  }

  views.happenings.on('mount', (view) => view.name === MODAL && views.emit(view, 'Show'));
  views.happenings.on('unmount', blur);
  views.happenings.on('command', (view, name, values) => {
    if (name === 'focus' && views.all().includes(view)) {
      focus(view);
      keyboard.moveTo(KEYBOARD_HEIGHT);
    }
    if (name === 'blur') blur(view);
    if (name === 'scrollTo') scroll(view, values[0], values[1]);
    if (name === 'scrollToEnd') scroll(view, Infinity, Infinity);
  });
};

export default play;
