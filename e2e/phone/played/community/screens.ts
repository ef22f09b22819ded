import type { Play } from '../../device/libraries';

const play: Play = ({ views }) => {
  views.happenings.on('mount', (view) => {
    if (view.name !== 'RNSScreen') return;
    views.emit(view, 'WillAppear');
    views.emit(view, 'Appear');
  });
  return { modules: { RNSModule: {} } };
};

export default play;
