import type { Play } from '../../device/libraries';

const CLAIMS = Buffer.from(JSON.stringify({ email: 'user@example.com' })).toString('base64url');

/** The person always takes the same Google account. */
const play: Play = ({ own }) => ({
  modules: {
    RNGoogleSignin: {
      getConstants: () => own({ SIGN_IN_CANCELLED: '12501', IN_PROGRESS: 'ASYNC_OP_IN_PROGRESS' }),
      playServicesAvailable: async () => true,
      signIn: async () => own({ idToken: `e30.${CLAIMS}.signature` }),
    },
  },
});

export default play;
