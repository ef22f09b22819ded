import type { AnalyticsClient, EventProperties } from './delivery/collectorClient';
import { setAnalyticsClient } from './delivery/sensorsClient';

/** For tests: takes the place of the analytics client and keeps what the app reports, oldest first. */
export function recordReports() {
  const events: [name: string, properties: EventProperties][] = [];
  const profile: EventProperties[] = [];
  const profileOnce: EventProperties[] = [];
  const superProperties: Record<string, unknown> = {};
  const client: AnalyticsClient = {
    start: () => {},
    registerSuperProperties: (properties) => Object.assign(superProperties, properties),
    track: (event, properties) => events.push([event, properties]),
    trackAppInstall: () => {},
    setProfile: (properties) => profile.push(properties),
    setProfileOnce: (properties) => profileOnce.push(properties),
    login: () => {},
    logout: () => {},
    flush: async () => {},
  };
  setAnalyticsClient(client);
  return { events, profile, profileOnce, superProperties, client };
}
