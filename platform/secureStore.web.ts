import { platformControls } from './controls';
import type { SecureStoreFacility } from './secureStore';

const PREFIX = 'secure:';

async function obeyControls() {
  const { delayMs, fail } = platformControls().secureStore ?? {};
  if (delayMs) await new Promise((resolve) => setTimeout(resolve, delayMs));
  if (fail) throw new Error('secure storage is not available');
}

export const secureStore: SecureStoreFacility = {
  async getItem(key) {
    await obeyControls();
    return window.localStorage.getItem(PREFIX + key);
  },
  async setItem(key, value) {
    await obeyControls();
    window.localStorage.setItem(PREFIX + key, value);
  },
  async deleteItem(key) {
    await obeyControls();
    window.localStorage.removeItem(PREFIX + key);
  },
};
