import type { Play } from '../../device/libraries';

const play: Play = ({ settings: { secure } }) => ({
  expoModules: {
    ExpoSecureStore: {
      getValueWithKeyAsync: async (key: string) => secure[key] ?? null,
      setValueWithKeyAsync: async (value: string, key: string) => void (secure[key] = value),
      deleteValueWithKeyAsync: async (key: string) => void delete secure[key],
    },
  },
});

export default play;
