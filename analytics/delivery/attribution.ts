import { type AttributionKit, loadAttributionKit } from '@/platform/installAttribution';
import { buildSetting } from '@/service/buildSettings';
import { isRecord } from '@/service/utils/unknownValues';

import { markAppsFlyerAttributionSettled } from './attributionSettle';
import { applyAppsFlyerInstallAttribution } from './installAttribution';
import { captureInviteCodeFromAppsFlyerData } from './inviteCode';

/** How long conversion data may take after the kit has started. */
const SETTLE_LIMIT_MS = 8000;
const TRACKING_ANSWER_WAIT_SEC = 10;

let kit: AttributionKit | null = null;
let started = false;
let starting: Promise<void> | undefined;

const developerKey = () => buildSetting('appsFlyerDevKey').trim();

/** An error of the kit may quote the key. */
function warn(what: string, error: unknown) {
  console.warn(`[appsflyer] ${what}`, String(error).replaceAll(developerKey(), '***'));
}

async function handleConversionData(payload: unknown) {
  try {
    const data = isRecord(payload) ? (payload.data ?? payload) : undefined;
    if (!isRecord(data)) return;
    await captureInviteCodeFromAppsFlyerData(data);
    await applyAppsFlyerInstallAttribution(data);
  } catch (error) {
    warn('conversion handler failed', error);
  } finally {
    markAppsFlyerAttributionSettled();
  }
}

async function handleDeepLink(payload: unknown) {
  try {
    if (isRecord(payload) && isRecord(payload.data)) await captureInviteCodeFromAppsFlyerData(payload.data);
  } catch (error) {
    warn('deep link handler failed', error);
  }
}

/** The handlers come before the start, which may deliver at once. */
function loadAndListen() {
  try {
    const loaded = loadAttributionKit();
    loaded?.onInstallConversionData(handleConversionData);
    loaded?.onInstallConversionFailure(markAppsFlyerAttributionSettled);
    loaded?.onDeepLink(handleDeepLink);
    return loaded;
  } catch (error) {
    warn('module unavailable', error);
    return null;
  }
}

async function start() {
  const devKey = developerKey();
  if (devKey) kit ??= loadAndListen();
  if (!kit) return markAppsFlyerAttributionSettled();
  try {
    await kit.initSdk({
      devKey,
      isDebug: false,
      onInstallConversionDataListener: true,
      onDeepLinkListener: true,
      timeToWaitForATTUserAuthorization: TRACKING_ANSWER_WAIT_SEC,
    });
    started = true;
    setTimeout(markAppsFlyerAttributionSettled, SETTLE_LIMIT_MS);
  } catch (error) {
    warn('initSdk error', error);
    markAppsFlyerAttributionSettled();
  }
}

/** Starts the attribution kit. A build without its key has none, and nobody waits for it there. */
export function initAppsFlyerNative(): Promise<void> {
  if (started) return Promise.resolve();
  starting ??= start().finally(() => (starting = undefined));
  return starting;
}

/** Waits only for a start that is under way. */
export async function waitForAppsFlyerStarted(): Promise<boolean> {
  if (starting) await starting;
  return started;
}

/** A call before the start is dropped, not kept for later. */
async function withStartedKit(operation: string, run: (kit: AttributionKit) => unknown) {
  try {
    if ((await waitForAppsFlyerStarted()) && kit) await run(kit);
  } catch (error) {
    warn(`${operation} failed`, error);
  }
}

export const setAppsFlyerCustomerUserId = (userId: string | null) =>
  // Without a callback the library prints its result.
  withStartedKit('setCustomerUserId', (appsFlyer) => appsFlyer.setCustomerUserId(userId ?? '', () => {}));

export const logAppsFlyerCompleteRegistration = (method: string) =>
  withStartedKit('logEvent af_complete_registration', (appsFlyer) =>
    appsFlyer.logEvent('af_complete_registration', { af_registration_method: method }),
  );
