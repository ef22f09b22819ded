import { platformControls } from './controls';
import type { UpdatesFacility } from './updates';

const orders = () => platformControls().updates ?? {};

async function answer<T>(result: T): Promise<T> {
  const { failure } = orders();
  if (failure) throw new Error(failure);
  return result;
}

export const updates: UpdatesFacility = {
  isEnabled: () => orders().enabled ?? false,
  channel: () => null,
  isEmbeddedLaunch: () => true,
  updateId: () => null,
  runtimeVersion: () => null,
  createdAt: () => null,
  manifest: () => null,
  check: () => answer({ isAvailable: orders().available ?? false }),
  download: () => answer({ isNew: orders().available ?? false }),
  // Counted only: a reload would take the test's orders with it.
  restart: async () => {
    const controls = (platformControls().updates ??= {});
    controls.restarts = (controls.restarts ?? 0) + 1;
  },
};
