import { execFileSync } from 'node:child_process';
import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';

import type { ExpoConfig } from 'expo/config';

import { expect, SESSION, testWithService } from '../fixtures';
import { Device, type DeviceSettings } from './device/Device';
import { loadLayoutEngine } from './device/layoutEngine';
import { startApp } from './device/startApp';
import { Phone } from './Phone';

const BUNDLES = join(process.env.PHONE_EXPORT ?? 'dist/android', '_expo/static/js/android');

function findBundle() {
  const name = existsSync(BUNDLES) && readdirSync(BUNDLES).find((file) => file.endsWith('.js'));
  if (!name) throw new Error(`There is no bundle in ${BUNDLES}: e2e/phone/README.md tells how to export it.`);
  return join(BUNDLES, name);
}

interface StartOptions extends Partial<Omit<DeviceSettings, 'config'>> {
  /** Whether the person has signed in before; true unless a test says otherwise. */
  signedIn?: boolean;
}

export const test = testWithService.extend<
  { startPhone: (options?: StartOptions) => Phone },
  { appConfig: ExpoConfig }
>({
  // The configuration is no part of the bundle, so one bundle serves any port.
  appConfig: [
    async ({ serviceUrl }, provide) => {
      const env = { ...process.env, LOCAL_SERVICE: serviceUrl };
      const json = execFileSync('node_modules/.bin/expo', ['config', '--json', '--type', 'public'], { env });
      await loadLayoutEngine();
      await provide(JSON.parse(String(json)));
    },
    { scope: 'worker' },
  ],
  // An unhandled rejection in the app is one in this process, for which Playwright fails the journey.
  startPhone: async ({ appConfig }, provide, testInfo) => {
    const devices: Device[] = [];
    await provide(({ signedIn = true, secure, stored, tray, ...rest } = {}) => {
      const device = new Device({
        ...rest,
        config: appConfig,
        secure: { ...(signedIn ? SESSION : {}), ...secure },
        stored: { ...stored },
        tray: new Map(tray),
      });
      devices.push(device);
      const bundle = findBundle();
      startApp(device, bundle);
      return new Phone(device, bundle);
    });
    for (const device of devices) device.switchOff();
    await testInfo.attach('log', { body: devices.flatMap(({ logs }) => logs).join('\n') });
    const faults = devices.flatMap((device) => [...device.faults]);
    expect(faults, 'faults on the phone').toEqual([]);
  },
});

export { expect };
