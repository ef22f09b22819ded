import { requireOptionalNativeModule } from 'expo';

interface TrackingPermission {
  getTrackingPermissionsAsync(): Promise<{ status: string }>;
  requestTrackingPermissionsAsync(): Promise<{ status: string }>;
}

/** Nothing in a build without the native module. */
export type LoadTrackingPermission = () => TrackingPermission | null;

export const loadTrackingPermission: LoadTrackingPermission = () =>
  // Asked for first: the library throws while it loads without its native half, and that ends the app.
  requireOptionalNativeModule('ExpoTrackingTransparency')
    ? (require('expo-tracking-transparency') as typeof import('expo-tracking-transparency'))
    : null;
