import type { AnalyticsClient, EventProperties } from './delivery/collectorClient';
import { setAnalyticsClient } from './delivery/sensorsClient';

/** For tests: takes the place of the analytics client and keeps what the app reports, oldest first. */
export function recordReports() {
  const events: [name: string, properties: EventProperties][] = [];
  const profile: EventProperties[] = [];
  const client: AnalyticsClient = {
    start: () => {},
    registerSuperProperties: () => {},
    track: (event, properties) => events.push([event, properties]),
    trackAppInstall: () => {},
    setProfile: (properties) => profile.push(properties),
    login: () => {},
    logout: () => {},
    flush: async () => {},
  };
  setAnalyticsClient(client);
  return { events, profile, client };
}
