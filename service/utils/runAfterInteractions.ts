import { runAfterTransitions } from '@/platform/interactions';

/** Runs the callback when the screen has come to rest. Cancelling afterwards does no harm. */
export const runAfterInteractions = (callback: () => void): { cancel: () => void } => ({
  cancel: runAfterTransitions(callback),
});
