interface GoogleSignInClient {
  configure(options: { webClientId: string; offlineAccess: boolean }): void;
  /** Whether the phone has Google's services. Rejects where it can't tell. */
  hasPlayServices(options: { showPlayServicesUpdateDialog: boolean }): Promise<boolean>;
  signIn(): Promise<{ type: string; data: { idToken: string | null } | null }>;
  getTokens?(): Promise<{ idToken: string }>;
  signOut(): Promise<unknown>;
}

export interface GoogleSignIn {
  client: GoogleSignInClient;
  /** Codes of the errors that mean that the person gave up, or that a sign-in is open already. */
  statusCodes: { SIGN_IN_CANCELLED: string; IN_PROGRESS: string };
}

/** Nothing in a build without the native module. */
export type LoadGoogleSignIn = () => GoogleSignIn | null;

export const loadGoogleSignIn: LoadGoogleSignIn = () => {
  const { NativeModules, TurboModuleRegistry } = require('react-native') as typeof import('react-native');
  // Asked for first: the library throws while it loads without its native half, and that ends the app.
  if (!(TurboModuleRegistry.get('RNGoogleSignin') ?? NativeModules.RNGoogleSignin)) return null;
  try {
    const { GoogleSignin, statusCodes } =
      require('@react-native-google-signin/google-signin') as typeof import('@react-native-google-signin/google-signin');
    return GoogleSignin ? { client: GoogleSignin, statusCodes } : null;
  } catch {
    return null;
  }
};
