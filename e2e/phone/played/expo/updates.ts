import type { Play } from '../../device/libraries';

const play: Play = ({ own, settings }) => ({
  expoModules: {
    ExpoUpdates: {
      isEnabled: Boolean(settings.hasUpdate),
      isEmbeddedLaunch: false,
      manifest: null,
      manifestString: '',
      updateId: null,
      commitTime: null,
      channel: '',
      runtimeVersion: '',
      initialContext: {},
      localAssets: {},
      checkForUpdateAsync: async () => own({ isAvailable: true }),
      fetchUpdateAsync: async () => own({ isNew: true }),
    },
  },
});

export default play;
