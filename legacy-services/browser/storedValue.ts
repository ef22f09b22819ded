/**
 * Keeps JSON values in the local storage without letting a failure reach the caller. Errors are
 * logged, and a read gives `initial` then, as for a missing or empty entry.
 */
export function readStoredValue<Value>(key: string, initial: Value): Value {
  try {
    const text = window.localStorage.getItem(key);
    return text ? (JSON.parse(text) as Value) : initial;
  } catch (error) {
    console.error(`Could not read "${key}" from the local storage:`, error);
    return initial;
  }
}

export function writeStoredValue(key: string, value: unknown) {
  try {
    window.localStorage.setItem(key, JSON.stringify(value));
  } catch (error) {
    console.error(`Could not write "${key}" to the local storage:`, error);
  }
}
