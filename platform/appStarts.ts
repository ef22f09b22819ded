import { AppRegistry } from 'react-native';

/** What the system calls to end an app. React sets it before the first one shows. */
declare const globalThis: { RN$stopSurface: (rootTag: number) => void };

const APP = 'main';

/**
 * When Android builds the activity anew, as for another text size, it starts the new app before it ends the old one.
 * They would share the router's commands, and every handler that is set only once: the old one has to end first.
 */
export function endOldAppFirst() {
  const run = AppRegistry.getRunnable(APP)!;
  let oldTag: number | undefined;
  AppRegistry.registerRunnable(APP, (...parameters) => {
    const { rootTag } = parameters[0];
    // The same one runs again when it only gets new properties.
    if (oldTag !== undefined && oldTag !== rootTag) globalThis.RN$stopSurface(oldTag);
    oldTag = rootTag;
    run(...parameters);
  });
}
