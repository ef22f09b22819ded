import type { Play } from '../../device/libraries';

const play: Play = ({ own, keyboard }) => ({
  modules: {
    KeyboardController: { getConstants: () => own({ keyboardBorderRadius: 0 }), dismiss: () => keyboard.moveTo(0) },
    StatusBarManagerCompat: {},
  },
});

export default play;
