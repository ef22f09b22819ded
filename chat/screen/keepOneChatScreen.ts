import type { NavigationProp, NavigationState, ParamListBase } from 'expo-router/react-navigation';

type Navigation = Pick<NavigationProp<ParamListBase>, 'getState' | 'getParent' | 'dispatch'>;
type Route = NavigationState['routes'][number];

/** Takes away everything from the first such route up to the one on top. */
function dropBelowTop(stack: Navigation | undefined, isFirstToGo: (route: Route) => boolean) {
  const state = stack?.getState();
  const first = state?.routes.slice(0, -1).findIndex(isFirstToGo) ?? -1;
  if (!state || first < 0) return;
  const routes = [...state.routes.slice(0, first), ...state.routes.slice(-1)];
  stack?.dispatch({ type: 'RESET', target: state.key, payload: { ...state, routes, index: first } });
}

/**
 * Listens in the chat stack. The router adds a screen for a pushed chat, and a second copy of the tabs for one that
 * is opened from a screen above them; the chat that arrives takes the older ones away.
 */
export const keepOneChatScreen = ({ navigation }: { navigation: Navigation }) => ({
  focus: () => {
    dropBelowTop(navigation, () => true);
    dropBelowTop(navigation.getParent()?.getParent(), ({ name }) => name === '(tabs)');
  },
});
