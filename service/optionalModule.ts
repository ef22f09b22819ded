/** A module of the phone's runtime, loaded at first use. Plain Node, where the rules are tested, has none of them. */
export function optionalModule<T>(load: () => T): () => T | undefined {
  let loaded: { module?: T } | undefined;
  return () => {
    if (!loaded) {
      loaded = {};
      try {
        loaded.module = load();
      } catch {
        // Absent: the callers have an answer of their own.
      }
    }
    return loaded.module;
  };
}

/** What `import x from` gives: a module without a default export stands for itself. */
export const defaultOf = <T>(module: { default: T }): T => module.default ?? (module as unknown as T);

/** The configuration that the build embeds. */
const constants = optionalModule(() => defaultOf(require('expo-constants') as typeof import('expo-constants')));

export const embeddedConfig = () => constants()?.expoConfig;

/** Whether the code runs inside the platform's generic client, which has none of this app's native libraries. */
export const isPreviewClient = () => constants()?.executionEnvironment === 'storeClient';
