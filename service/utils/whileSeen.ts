import { AppState } from 'react-native';

/** Lets something run only while no other app covers this one. The result ends it. */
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
