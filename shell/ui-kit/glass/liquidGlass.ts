/**
 * Some systems offer a glass material of their own. The app draws its glass itself everywhere;
 * screens ask here, so that the material can come in at one place.
 */
export const shouldUseNativeLiquidGlass = (): boolean => false;

export const getLiquidGlassView = (): null => null;

/** Whether the system draws minimal back buttons. */
export const isIos26OrLater = (): boolean => false;
