import { AppState } from 'react-native';

/** Starts something now and at each return to the app, and stops it while another app covers this one, or when told to. */
export function whileSeen(start: () => () => void): () => void {
  let stop: (() => void) | undefined;
  function follow(state: string) {
    stop?.();
    stop = state === 'background' ? undefined : start();
  }
  follow(AppState.currentState);
  const subscription = AppState.addEventListener('change', follow);
  return () => {
    subscription.remove();
    stop?.();
  };
}
