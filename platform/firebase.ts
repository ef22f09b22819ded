export interface FirebaseModules {
  app: typeof import('@react-native-firebase/app');
  analytics: typeof import('@react-native-firebase/analytics');
  crashlytics: typeof import('@react-native-firebase/crashlytics');
}

/** Nothing in a build without the native modules. Throws when a library does not load. */
export type LoadFirebaseKit = () => FirebaseModules | null;

export const loadFirebaseKit: LoadFirebaseKit = () => {
  const { TurboModuleRegistry } = require('react-native') as typeof import('react-native');
  // Asked for first: a library that throws while it loads ends the app.
  if (!TurboModuleRegistry.get('NativeRNFBTurboApp')) return null;
  return {
    app: require('@react-native-firebase/app') as FirebaseModules['app'],
    analytics: require('@react-native-firebase/analytics') as FirebaseModules['analytics'],
    crashlytics: require('@react-native-firebase/crashlytics') as FirebaseModules['crashlytics'],
  };
};
