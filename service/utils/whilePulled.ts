import { pause } from './pause';

const LONGEST_SIGN_MS = 15_000;

/** How long a pull shows its sign: a reply that has died away would hold it, and each further pull, for minutes. */
export const whilePulled = (reading: Promise<unknown>) => Promise.race([reading, pause(LONGEST_SIGN_MS)]);
