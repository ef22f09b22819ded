interface AttributionKitOptions {
  devKey: string;
  isDebug: boolean;
  onInstallConversionDataListener: boolean;
  onDeepLinkListener: boolean;
  /** Seconds. */
  timeToWaitForATTUserAuthorization: number;
}

export interface AttributionKit {
  onInstallConversionData(handle: (payload: unknown) => void): void;
  onInstallConversionFailure(handle: () => void): void;
  onDeepLink(handle: (payload: unknown) => void): void;
  initSdk(options: AttributionKitOptions): Promise<unknown>;
  setCustomerUserId(userId: string, onDone: () => void): void;
  logEvent(name: string, values: Record<string, string>): Promise<unknown>;
}

/** Nothing in a build without the native module. Throws when the library does not load. */
export type LoadAttributionKit = () => AttributionKit | null;

export const loadAttributionKit: LoadAttributionKit = () => {
  const { NativeModules } = require('react-native') as typeof import('react-native');
  if (!NativeModules.RNAppsFlyer) return null;
  return (require('react-native-appsflyer') as typeof import('react-native-appsflyer')).default;
};
