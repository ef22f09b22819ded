import type { Play } from '../../device/libraries';

const play: Play = ({ views }) => {
  views.descriptions.RNCMaskedView = { NativeProps: { width: 'number', height: 'number', flex: 'number' } };
};

export default play;
