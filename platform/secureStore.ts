export interface SecureStoreFacility {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  deleteItem(key: string): Promise<void>;
}

// Loaded at first use, so that whatever sends a request also loads in plain Node.
const library = () => require('expo-secure-store') as typeof import('expo-secure-store');

/** Items are readable after the first unlock since boot, on this device only. */
const options = () => ({ keychainAccessible: library().AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY });

export const secureStore: SecureStoreFacility = {
  getItem: (key) => library().getItemAsync(key, options()),
  setItem: (key, value) => library().setItemAsync(key, value, options()),
  deleteItem: (key) => library().deleteItemAsync(key, options()),
};
