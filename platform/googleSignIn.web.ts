import type { GoogleSignIn, LoadGoogleSignIn } from './googleSignIn';

const unavailable = () => Promise.reject(new Error('a browser has no native Google sign-in'));

/** A phone without Google's services: callers go on in the browser. */
const withoutServices: GoogleSignIn = {
  client: {
    configure: () => undefined,
    hasPlayServices: async () => false,
    signIn: unavailable,
    signOut: async () => null,
  },
  statusCodes: { SIGN_IN_CANCELLED: 'SIGN_IN_CANCELLED', IN_PROGRESS: 'IN_PROGRESS' },
};

export const loadGoogleSignIn: LoadGoogleSignIn = () => withoutServices;
