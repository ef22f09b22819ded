import type { Play } from '../../device/libraries';

type Done = (error?: null, result?: unknown) => void;

const play: Play = ({ own, later, settings: { stored } }) => ({
  modules: {
    RNCAsyncStorage: {
      getAllKeys: (done: Done) => later(() => done(null, own(Object.keys(stored)))),
      // Android carries the calls out in their order: a later write changes nothing of the result.
      multiGet(keys: string[], done: Done) {
        const found = keys.map((key) => [key, stored[key] ?? null]);
        later(() => done(null, own(found)));
      },
      multiSet(pairs: [string, string][], done: Done) {
        Object.assign(stored, Object.fromEntries(pairs));
        later(done);
      },
      multiRemove(keys: string[], done: Done) {
        for (const key of keys) delete stored[key];
        later(done);
      },
    },
  },
});

export default play;
