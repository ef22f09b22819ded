import { useEffect, useState } from 'react';
import { create } from 'zustand';

/** In the order of their starts. */
const useStartedApps = create<{ apps: object[] }>()(() => ({ apps: [] }));

/**
 * When Android builds the activity anew, as for another text size, the next app starts before the old one has ended.
 * Whoever waits for this keeps them apart: they share the router's commands, and every handler that is set only once.
 */
export function useOwnTurn(): boolean {
  const [own] = useState(() => ({}));
  const isFirst = useStartedApps(({ apps }) => (apps[0] ?? own) === own);
  useEffect(() => {
    useStartedApps.setState(({ apps }) => ({ apps: [...apps, own] }));
    return () => useStartedApps.setState(({ apps }) => ({ apps: apps.filter((app) => app !== own) }));
  }, [own]);
  return isFirst;
}
