import type { Play } from '../../device/libraries';

/** What the app learns about itself and the phone's language. */
const play: Play = ({ own, settings: { config, link } }) => ({
  expoModules: {
    ExponentConstants: { manifest: JSON.stringify(config), executionEnvironment: 'bare', name: '', appOwnership: null },
    ExpoApplication: {
      nativeApplicationVersion: config.version,
      nativeBuildVersion: String(config.android?.versionCode),
      applicationId: config.android?.package,
    },
    ExpoLocalization: {
      getLocales: () => own([{ languageTag: 'en-US' }]),
      getCalendars: () => own([{ timeZone: 'Europe/Berlin' }]),
    },
    ExpoLinking: { getLinkingURL: () => link ?? null },
  },
});

export default play;
