type Obstacle = (operation: 'read' | 'write' | 'delete', item: string) => unknown;

const withDeviceId = [['velta_native_device_id', 'device-1']] as const;

/** For tests: what the phone's secure storage holds. */
export const secureItems = new Map<string, string>(withDeviceId);

let meet: Obstacle = () => {};

/** Every later operation waits for the obstacle, and fails with it. */
export function obstructSecureStore(obstacle: Obstacle) {
  meet = obstacle;
}

/** Leaves a device that has its id, and these items. */
export function resetSecureStore(items: Record<string, string> = {}) {
  meet = () => {};
  secureItems.clear();
  for (const [item, value] of [...withDeviceId, ...Object.entries(items)]) secureItems.set(item, value);
}

/** Stands in for `expo-secure-store`. */
export const secureStoreLibrary = {
  getItemAsync: async (item: string) => {
    await meet('read', item);
    return secureItems.get(item) ?? null;
  },
  setItemAsync: async (item: string, value: string) => {
    await meet('write', item);
    secureItems.set(item, value);
  },
  deleteItemAsync: async (item: string) => {
    await meet('delete', item);
    secureItems.delete(item);
  },
};
