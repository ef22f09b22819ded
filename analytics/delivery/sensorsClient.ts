import { isProductionApp } from '@/service/appEnv';
import { SensorsConfig } from '@/service/utils/constants';

import { SourceBusinessId, VeltaSensorsClient } from '../funnelSenders';
import {
  type AnalyticsClient,
  type AnalyticsSuperProperties,
  collectorClient,
  type EventProperties,
} from './collectorClient';

export const SENSORS_CLIENT = VeltaSensorsClient.native;

const CLIENT_PROPERTIES = { src_bs_id: SourceBusinessId.Velta, isH5: false, client: SENSORS_CLIENT };

let client: AnalyticsClient | null = collectorClient;

/** Replaces the app's own client. Without one nothing is reported. */
export function setAnalyticsClient(next: AnalyticsClient | null) {
  client = next;
}

const logFailure = (operation: string, error: unknown) => console.warn(`[sensors] ${operation} failed`, error);

export const getAnalyticsClient = () => client;

/** Reporting never disturbs what it reports: every failure ends here, in the log. */
function withAnalyticsClient(operation: string, run: (client: AnalyticsClient) => void) {
  if (!client) return;
  try {
    run(client);
  } catch (error) {
    logFailure(operation, error);
  }
}

export const getSensorsServerUrl = (
  env: 'production' | 'staging' = isProductionApp() ? 'production' : 'staging',
): string => SensorsConfig.serverUrl[env];

/** The one way out for every event that the app reports. */
export function log2sensors(event: string, properties?: EventProperties) {
  withAnalyticsClient('track', (sensors) => sensors.track(event, { ...properties, ...CLIENT_PROPERTIES }));
}

/** Adds properties to every later event. */
export function registerSuperProperties(properties: AnalyticsSuperProperties) {
  withAnalyticsClient('register', (sensors) => sensors.registerSuperProperties(properties));
}

export function sensorsProfileSetNative(properties: EventProperties) {
  withAnalyticsClient('profile set', (sensors) => sensors.setProfile(properties));
}

export function sensorsProfileSetOnceNative(properties: EventProperties) {
  withAnalyticsClient('profile set', (sensors) =>
    sensors.setProfileOnce ? sensors.setProfileOnce(properties) : sensors.setProfile(properties),
  );
}

export function sensorsFlushNative() {
  withAnalyticsClient('flush', (sensors) => {
    sensors.flush().catch((error) => logFailure('flush', error));
  });
}

export function sensorsLoginNative(userId: string) {
  withAnalyticsClient('login', (sensors) => sensors.login(userId));
  sensorsFlushNative();
}

export function sensorsLogoutNative() {
  withAnalyticsClient('logout', (sensors) => sensors.logout());
  sensorsFlushNative();
}
