import type { Play } from '../../device/libraries';

const play: Play = () => ({
  expoModules: {
    ExpoUpdates: {
      isEnabled: false,
      isEmbeddedLaunch: false,
      manifest: null,
      manifestString: '',
      updateId: null,
      commitTime: null,
      channel: '',
      runtimeVersion: '',
      initialContext: {},
      localAssets: {},
    },
  },
});

export default play;
