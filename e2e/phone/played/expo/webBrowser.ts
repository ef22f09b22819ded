import type { Play } from '../../device/libraries';

/** The browser's tab opens and tells no more: the library waits for the app to come to the front again. */
const play: Play = () => ({
  expoModules: { ExpoWebBrowser: { openBrowserAsync: async () => ({ type: 'opened' }) } },
});

export default play;
