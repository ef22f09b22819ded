import type { Play } from '../../device/libraries';

const play: Play = () => ({
  modules: {
    RNSentry: {
      initNativeSdk: async () => true,
      fetchNativeAppStart: async () => null,
      fetchNativeFrames: async () => null,
    },
  },
});

export default play;
