import AsyncStorage from '@react-native-async-storage/async-storage';

import { abortAfter } from '@/service/utils/abortAfter';
import { APP_INSTALL_SENT_KEY } from '@/session/storage/storageKeys';

export type EventProperties = Readonly<Record<string, unknown>>;

/** One event as the analytics service gets it: its name on the wire, and a flat map of properties. */
export interface AnalyticsEvent {
  event: string;
  properties: EventProperties;
}

/** What the client adds to every event once it is registered. A later value replaces an earlier one. */
export type AnalyticsSuperProperties = Readonly<
  { src_bs_id?: number; isH5?: boolean } & Partial<
    Record<'platform' | 'client' | 'af_sub3' | 'store' | 'download_channel' | 'launch_channel', string>
  > &
    Partial<Record<`${'install' | 'first_touch' | 'acq_first' | 'acq_last'}_${string}`, string>>
>;

interface AnalyticsClientOptions {
  serverUrl: string;
  flushIntervalMs: number;
  flushBatchSize: number;
  /** These two are for a vendor's client: the app's own keeps no log and reports nothing by itself. */
  logging?: boolean;
  automaticEvents?: readonly ('app_start' | 'app_end' | 'screen_view' | 'click')[];
  /** Names whoever uses the app until somebody signs in. */
  getAnonymousId(): Promise<string>;
}

/** What the app asks of a product-analytics client. */
export interface AnalyticsClient {
  start(options: AnalyticsClientOptions): void;
  registerSuperProperties(properties: AnalyticsSuperProperties): void;
  track(event: string, properties: EventProperties): void;
  /** Reports the first call of an installation, and no later one. */
  trackAppInstall(properties: EventProperties): void | Promise<void>;
  setProfile(properties: EventProperties): void;
  /** Sets only what the profile does not hold yet. */
  setProfileOnce?(properties: EventProperties): void;
  login(userId: string): void;
  logout(): void;
  /** Sends what is waiting; rejects when the collector did not take it. */
  flush(): Promise<void>;
}

/** Only an entry of the type "track" has a name. */
interface WaitingEvent extends Partial<AnalyticsEvent> {
  type: 'track' | 'profile_set' | 'profile_set_once' | 'login';
  time: number;
  /** Absent for an event of somebody who is not signed in. */
  distinct_id?: string;
}

const QUEUE_LIMIT = 1000;
const REQUEST_LIMIT_MS = 30_000;

async function post(url: string, events: WaitingEvent[]) {
  const reply = await abortAfter(REQUEST_LIMIT_MS, (signal) =>
    fetch(url, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ events }),
      signal,
    }),
  );
  if (!reply.ok) throw new Error(`the collector answered ${reply.status}`);
}

export function createCollectorClient(): AnalyticsClient {
  // A set keeps the order, and gives up its oldest member or a delivered batch without moving the rest.
  const waiting = new Set<WaitingEvent>();
  let options: AnalyticsClientOptions | undefined;
  let superProperties: AnalyticsSuperProperties = {};
  let userId: string | undefined;
  let queuedSinceFlush = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let flushing: Promise<void> | undefined;
  let flushAsked = false;

  function flushUnasked() {
    flush().catch((error) => console.warn('[sensors] flush failed', error));
  }

  function armTimer() {
    if (!options || waiting.size === 0) return;
    timer ??= setTimeout(() => {
      timer = undefined;
      flushUnasked();
    }, options.flushIntervalMs);
  }

  function enqueue(type: WaitingEvent['type'], properties: EventProperties, event?: string) {
    // Copied through JSON: what cannot travel fails here, at its sender, and not later with a whole batch.
    const copy = JSON.parse(JSON.stringify(properties)) as EventProperties;
    waiting.add({ type, event, time: Date.now(), distinct_id: userId, properties: copy });
    if (waiting.size > QUEUE_LIMIT) {
      for (const oldest of waiting) {
        waiting.delete(oldest);
        break;
      }
    }
    queuedSinceFlush += 1;
    if (options && queuedSinceFlush >= options.flushBatchSize) flushUnasked();
    else armTimer();
  }

  async function sendWaiting({ serverUrl, flushBatchSize, getAnonymousId }: AnalyticsClientOptions) {
    const anonymousId = await getAnonymousId();
    while (flushAsked) {
      flushAsked = false;
      const due = [...waiting];
      for (let start = 0; start < due.length; start += flushBatchSize) {
        const batch = due.slice(start, start + flushBatchSize);
        await post(
          serverUrl,
          batch.map((event) => ({ ...event, distinct_id: event.distinct_id ?? anonymousId })),
        );
        batch.forEach((event) => waiting.delete(event));
      }
    }
  }

  function flush(): Promise<void> {
    if (!options) return Promise.resolve();
    clearTimeout(timer);
    timer = undefined;
    queuedSinceFlush = 0;
    flushAsked = true;
    flushing ??= sendWaiting(options).finally(() => {
      flushing = undefined;
      armTimer();
    });
    return flushing;
  }

  return {
    start(next) {
      options = next;
      armTimer();
    },
    registerSuperProperties(properties) {
      superProperties = { ...superProperties, ...properties };
    },
    track: (event, properties) => enqueue('track', { ...superProperties, ...properties }, event),
    async trackAppInstall(properties) {
      if (await AsyncStorage.getItem(APP_INSTALL_SENT_KEY)) return;
      await AsyncStorage.setItem(APP_INSTALL_SENT_KEY, '1');
      enqueue('track', { ...superProperties, ...properties }, 'app_install');
    },
    setProfile: (properties) => enqueue('profile_set', properties),
    setProfileOnce: (properties) => enqueue('profile_set_once', properties),
    login(id) {
      userId = id;
      enqueue('login', superProperties);
    },
    logout() {
      userId = undefined;
    },
    flush,
  };
}

export const collectorClient = createCollectorClient();
