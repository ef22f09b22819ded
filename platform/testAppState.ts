import { AppState, type AppStateStatus } from 'react-native';

/** For tests: the app is in front until the result says otherwise. */
export function playAppState() {
  const app = AppState as { currentState: AppStateStatus };
  const listeners = new Set<(state: AppStateStatus) => void>();
  app.currentState = 'active';
  jest.spyOn(AppState, 'addEventListener').mockImplementation((type, listener) => {
    if (type === 'change') listeners.add(listener);
    return { remove: () => listeners.delete(listener) };
  });
  return (state: AppStateStatus) => {
    app.currentState = state;
    listeners.forEach((listener) => listener(state));
  };
}
