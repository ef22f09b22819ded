import type { Play } from '../../device/libraries';

const ONLINE = { type: 'wifi', isConnected: true, isInternetReachable: true, details: {} };

const play: Play = ({ own }) => ({ modules: { RNCNetInfo: { getCurrentState: async () => own(ONLINE) } } });

export default play;
