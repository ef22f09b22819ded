import { withTimeout } from '@/session/withTimeout';

import { isNoReplyError } from '../apiErrors';

const LIMIT_MS = 5000;

/**
 * The result of a call that changes something. One without a reply may have been carried out all the same: then it is
 * what `find` makes of the service's present state, and the failure when that tells nothing in time.
 */
export async function orFind<Result>(call: Promise<Result>, find: () => Promise<Result | undefined>): Promise<Result> {
  try {
    return await call;
  } catch (failure) {
    const found = isNoReplyError(failure)
      ? await withTimeout(find(), LIMIT_MS, 'find').catch(() => undefined)
      : undefined;
    if (found === undefined) throw failure;
    return found;
  }
}
