import { useEffect, useState } from 'react';

import { readStoredValue, writeStoredValue } from './storedValue';

/** Unlike its namesake among the hooks, this one keeps the storage in step: it writes the initial value too. */
export function useLocalStorage<Value>(key: string, initial: Value) {
  const [held, setHeld] = useState(() => readStoredValue(key, initial));
  useEffect(() => writeStoredValue(key, held), [key, held]);
  return [held, setHeld] as const;
}
