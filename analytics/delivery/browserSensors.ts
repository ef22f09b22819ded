import type { AppEnv } from '@/service/appEnv';
import { getDeviceId } from '@/service/browserCookies';
import { SensorsConfig } from '@/service/utils/constants';

import type { EventProperties } from './collectorClient';

/** The part of the vendor's web kit that a page uses once its script has loaded. */
interface BrowserSensorsKit {
  init(options: EventProperties): void;
  quick(command: string): void;
  use(plugin: string): void;
  track(event: string, properties: EventProperties): void;
  login(userId: string): void;
  logout(): void;
  register(properties: EventProperties): void;
  registerPage(properties: EventProperties): void;
  setProfile(properties: EventProperties): void;
  setOnceProfile?(properties: EventProperties): void;
}

declare global {
  interface Window {
    sensors?: BrowserSensorsKit;
  }
}

const kit = () => (typeof window === 'undefined' ? undefined : window.sensors);

export function initSensors(env: AppEnv) {
  const sensors = kit();
  if (!sensors) return;
  const serverUrl = SensorsConfig.serverUrl[env];
  if (!serverUrl) return;
  sensors.init({
    server_url: serverUrl,
    heatmap: { scroll_notice_map: 'not_collect' },
    is_track_single_page: true,
    use_client_time: true,
    send_type: 'beacon',
    show_log: false,
    app_js_bridge: false,
    cross_subdomain: true,
  });
  sensorsSetProfileWithDeviceAndActivity();
  sensors.quick('autoTrack');
  sensors.use('PageLeave');
  sensors.use('PageLoad');
}

export const log2sensors = (event: string, properties: EventProperties = {}) => kit()?.track(event, { ...properties });
export const sensorsLogin = (userId: string) => kit()?.login(userId);
export const sensorsLogout = () => kit()?.logout();
export const sensorRegisterSuperProperties = (properties: EventProperties) => kit()?.register({ ...properties });
export const sensorSettingPublicProperties = (properties: EventProperties) => kit()?.setProfile({ ...properties });
export const sensorSettingEventPublicProperties = (properties: EventProperties) =>
  kit()?.registerPage({ ...properties });

export function sensorSettingPublicPropertiesOnce(properties: EventProperties) {
  const sensors = kit();
  if (sensors?.setOnceProfile) sensors.setOnceProfile({ ...properties });
  else sensors?.setProfile({ ...properties });
}

export function sensorsSetProfileWithDeviceAndActivity() {
  const deviceId = getDeviceId();
  if (deviceId) kit()?.registerPage({ af_sub3: deviceId });
}
