import { isNoReplyError, networkErrorText } from '@/service/apiErrors';

import { log2sentry } from './diagnostics/diagnostics';

/** Its message is meant for the person. What the platform throws is not. */
export class ReadableError extends Error {}

/** The text for a sign-in that has failed; `ownText` is what the screen says when nothing better is known. */
export function explainSignInFailure(failure: unknown, ownText: string): string {
  if (failure instanceof ReadableError) return failure.message;
  if (isNoReplyError(failure)) return networkErrorText();
  // The request client has reported the calls that failed, but nobody a storage that is full.
  if (failure instanceof Error) log2sentry(failure);
  return ownText;
}
