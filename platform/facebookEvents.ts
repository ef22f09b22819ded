type Library = typeof import('react-native-fbsdk-next');

export type FacebookKit = Pick<Library, 'Settings' | 'AppEventsLogger'>;

/**
 * Nothing in a build without the native module. Only for a build that has an app id:
 * the library wakes its native modules while it loads, and without the id they throw.
 */
export type LoadFacebookKit = () => FacebookKit | null;

export const loadFacebookKit: LoadFacebookKit = () => {
  const { NativeModules } = require('react-native') as typeof import('react-native');
  return NativeModules.FBSettings ? (require('react-native-fbsdk-next') as Library) : null;
};
