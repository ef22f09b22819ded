import { setTimeout as sleep } from 'node:timers/promises';

import type { Device } from './Device';

const STATES = {
  granted: { status: 'granted', granted: true, canAskAgain: true },
  undecided: { status: 'undetermined', granted: false, canAskAgain: true },
  refused: { status: 'denied', granted: false, canAskAgain: true },
  refusedForGood: { status: 'denied', granted: false, canAskAgain: false },
  // After "Only this time", or back in the first dialog, the libraries take the permission for refused for good, though Android would ask again.
  expired: { status: 'denied', granted: false, canAskAgain: false },
};

export type PermissionName = 'camera' | 'microphone' | 'notifications';
export type PermissionState = keyof typeof STATES;

/** The person reads before pressing. */
const DIALOG_MS = 100;

export function permissionOf(device: Device, name: PermissionName) {
  const { permissions, answers } = device.settings;
  let state = permissions?.[name] ?? 'granted';
  const read = async () => device.own({ ...STATES[state], expires: 'never' });

  async function ask() {
    if (state !== 'granted' && state !== 'refusedForGood') {
      device.calls.push({ name: `Dialog.${name}`, values: [] });
      const answer = await device.activity.coveredUntil(
        sleep(DIALOG_MS).then(async () => (await answers?.[name]) ?? true),
      );
      if (answer === 'back') state = state === 'refused' ? 'refused' : 'expired';
      else state = answer ? 'granted' : state === 'refused' ? 'refusedForGood' : 'refused';
    }
    return read();
  }

  /** In the system's settings. */
  const set = (changed: PermissionState) => void (state = changed);
  return { read, ask, set, isGranted: () => state === 'granted', wasRefused: () => state === 'refused' };
}

export type Permissions = Record<PermissionName, ReturnType<typeof permissionOf>>;
