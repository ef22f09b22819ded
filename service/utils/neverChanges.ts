/** Subscribes to nothing: for `useSyncExternalStore` where there is no store yet. */
export const neverChanges = () => () => {};
