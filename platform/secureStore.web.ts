import { platformControls } from './controls';
import type { SecureStoreFacility } from './secureStore';

const PREFIX = 'secure:';

// All tabs share the items. One that went on for the person before would end the session of the next.
window.addEventListener('storage', ({ key }) => {
  if (key === `${PREFIX}velta_native_userId`) window.location.reload();
});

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
