import type { Play } from '../../device/libraries';
import { INSETS, SCREEN } from '../../device/screen';

const METRICS = { insets: INSETS, frame: { x: 0, y: 0, ...SCREEN } };

const play: Play = ({ views, own }) => {
  views.happenings.on(
    'mount',
    (view) => view.name === 'RNCSafeAreaProvider' && views.emit(view, 'InsetsChange', METRICS),
  );
  return { modules: { RNCSafeAreaContext: { getConstants: () => own({ initialWindowMetrics: METRICS }) } } };
};

export default play;
