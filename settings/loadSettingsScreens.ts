/**
 * Loads the settings screens' module on the first call; later calls reuse it.
 */
export const loadSettingsScreens = () => import('./screens');
