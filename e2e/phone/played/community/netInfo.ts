import type { Play } from '../../device/libraries';

const play: Play = ({ radio }) => ({ modules: { RNCNetInfo: { getCurrentState: async () => radio.state() } } });

export default play;
