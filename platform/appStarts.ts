import { AppRegistry } from 'react-native';

/** What the system calls to end an app. */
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
    if (oldTag !== undefined) globalThis.RN$stopSurface(oldTag);
    oldTag = parameters[0].rootTag;
    run(...parameters);
  });
}
