let newest = {};

/**
 * Somebody begins to sign in. The result tells, after each wait, whether this still counts: only while nobody has
 * begun anew and the screen is wanted. A late reply must not put one person into the account of another.
 */
export function beginSignIn(isScreenWanted: () => boolean = () => true): () => boolean {
  const mine = (newest = {});
  return () => newest === mine && isScreenWanted();
}

/** Tells, after a wait, whether somebody has begun to sign in since. */
export function watchSignIns(): () => boolean {
  const before = newest;
  return () => newest !== before;
}

let accountChanges = 0;

/** The person types an account, or goes over to the other kind. */
export const noteAccountChange = () => void (accountChanges += 1);

export function watchAccountChanges(): () => boolean {
  const before = accountChanges;
  return () => accountChanges !== before;
}

/** The sign-in no longer counts: nothing is stored, and nothing is to be said. */
export class SignInOutdatedError extends Error {
  override name = 'SignInOutdatedError';
}
