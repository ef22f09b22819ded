import { beginTransition } from '@/platform/interactions';

const running = new Map<string, () => void>();

function end(routeKey: string) {
  running.get(routeKey)?.();
  running.delete(routeKey);
}

/** Work that waits for an idle screen waits for these too. */
export const reportRouteTransitions = ({ route: { key } }: { route: { key: string } }) => ({
  transitionStart: () => {
    end(key);
    running.set(key, beginTransition());
  },
  transitionEnd: () => end(key),
});
