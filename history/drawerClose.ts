let closeShown: (() => void) | null = null;

/** The drawer on screen lends the function that closes it. Gives the function that takes it back. */
export function registerDrawerClose(close: (() => void) | null) {
  closeShown = close;
  return () => {
    if (closeShown === close) closeShown = null;
  };
}

export const closeHomeDrawer = () => closeShown?.();
