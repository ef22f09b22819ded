import type { CrashClient } from './crashClient';
import { localAddress } from './localAddress';

type Library = typeof import('@sentry/react-native');

let library: Library | undefined;
let loading: Promise<void> | undefined;

/** Calls wait for the library in their order; before reporting has started there is nobody to tell. */
function whenLoaded(call: (loaded: Library) => void) {
  if (library) call(library);
  else void loading?.then(() => library && call(library));
}

/** The library is large: the browser fetches it when reporting starts, without root wrapper and navigation tracing. */
export const crashClient: CrashClient = {
  init(options) {
    loading = import('@sentry/react-native').then(
      (loaded) => {
        loaded.init({ ...options, dsn: options.dsn && localAddress(options.dsn), integrations: [] });
        library = loaded;
      },
      (error: unknown) => console.warn('[crashReports] the client did not load', error),
    );
  },
  wrap: (root) => root,
  reactNavigationIntegration: () => ({ name: 'NoNavigationTracing', registerNavigationContainer() {} }),
  setTag: (name, value) => whenLoaded((loaded) => loaded.setTag(name, value)),
  setUser: (user) => whenLoaded((loaded) => loaded.setUser(user)),
  withScope: (run) => whenLoaded((loaded) => loaded.withScope(run)),
  captureException: (...report) => whenLoaded((loaded) => loaded.captureException(...report)),
};
