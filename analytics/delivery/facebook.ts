import { useEffect } from 'react';

import { type FacebookKit, loadFacebookKit } from '@/platform/facebookEvents';
import { buildSetting } from '@/service/buildSettings';

type EventLogger = FacebookKit['AppEventsLogger'];

let eventLogger: EventLogger | undefined;

export const isFacebookNativeReady = () => eventLogger !== undefined;

/** Starts the kit once. A build without the app id or the client token has none. */
export function initFacebookNative() {
  if (eventLogger) return;
  const appId = buildSetting('facebookAppId').trim();
  const clientToken = buildSetting('facebookClientToken').trim();
  const kit = appId && clientToken ? loadFacebookKit() : null;
  if (!kit) return;
  kit.Settings.setAppID(appId);
  kit.Settings.setClientToken(clientToken);
  kit.Settings.initializeSDK();
  eventLogger = kit.AppEventsLogger;
}

function whenReady(log: (logger: EventLogger) => void) {
  try {
    if (eventLogger) log(eventLogger);
  } catch (error) {
    console.warn('[facebook] logEvent failed', error);
  }
}

export function logFacebookEvent(name: string, params: Record<string, string | number> = {}) {
  whenReady((logger) => logger.logEvent(name, params));
}

export function logFacebookCompleteRegistration(method?: string | null) {
  whenReady((logger) => {
    const event = logger.AppEvents.CompletedRegistration;
    if (method) logger.logEvent(event, { [logger.AppEventParams.RegistrationMethod]: method });
    else logger.logEvent(event);
  });
}

export function useFacebookInit() {
  useEffect(() => {
    try {
      initFacebookNative();
    } catch (error) {
      console.warn('[facebook] init failed', error);
    }
  }, []);
}
