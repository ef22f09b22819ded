import type { Play } from '../../device/libraries';

/** The browser's tab opens and tells no more: the library waits for the app to come to the front again. */
async function openBrowserAsync(address: string, { browserPackage }: { browserPackage?: string }) {
  if (!browserPackage) throw new Error(`the app that owns ${address} has opened`);
  return { type: 'opened' };
}

const play: Play = () => ({
  expoModules: {
    ExpoWebBrowser: {
      getCustomTabsSupportingBrowsersAsync: async () => ({ preferredBrowserPackage: 'browser' }),
      openBrowserAsync,
    },
  },
});

export default play;
