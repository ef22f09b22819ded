import { AppState } from 'react-native';

import { push, type PushPermission } from '@/platform/push';
import { getVeltaUrl } from '@/service/appEnv';
import { createApiRequest } from '@/service/request';
import { useAuthStore } from '@/session/authStore';

import { IMPORTANT_CHANNEL, presentBackgroundDelivery, presentIfDataOnly } from './pushMessages';

export type NotificationStatus = 'granted' | 'denied';

const BACKGROUND_TASK = 'velta-background-notification-task';
const ANDROID_CHANNEL_TYPE = 1;

push.setForegroundRule(async (notification) => !(await presentIfDataOnly(notification)));
push.defineBackgroundTask(BACKGROUND_TASK, presentBackgroundDelivery);

let registered = false;
let deviceToken: string | null = null;
/** Token and sign-in state of the last report that succeeded or still runs. */
let reportedKey: string | null = null;
let onboardingRequest: Promise<NotificationStatus> | null = null;

/** Android opens its permission dialog only for an app that has a channel. */
async function ensureChannels() {
  await push.setChannel({ id: 'default', name: 'Default', importance: 'default' });
  await push.setChannel({ id: IMPORTANT_CHANNEL, name: 'Important', importance: 'max' });
}

/** A failure shows nothing and signs nobody out; it is left to the caller. */
export async function reportPushToken(token: string, signedIn: boolean): Promise<void> {
  await createApiRequest({ skipErrorToast: true, skipUnauthorizedHandler: true })({
    method: 'POST',
    // There is one push service for all environments.
    url: getVeltaUrl('production') + (signedIn ? '/push/api/users/tokens' : '/push/api/tokens'),
    data: { token, channelType: ANDROID_CHANNEL_TYPE },
  });
}

async function syncToken() {
  const { hydrated, userId } = useAuthStore.getState();
  if (!deviceToken || !hydrated) return;
  const signedIn = Boolean(userId);
  const key = `${deviceToken}:${signedIn}`;
  if (key === reportedKey) return;
  reportedKey = key;
  try {
    await reportPushToken(deviceToken, signedIn);
  } catch {
    reportedKey = null;
  }
}

function listen() {
  push.onReceived((notification) => {
    if (AppState.currentState === 'active') void presentIfDataOnly(notification);
  });
  // A tap only opens the app.
  push.onResponse(() => {});
  push.onTokenChange((token) => {
    if (token === deviceToken) return;
    deviceToken = token;
    reportedKey = null;
    void syncToken();
  });
  useAuthStore.subscribe(() => void syncToken());
}

async function register(askPermission: boolean) {
  if (registered) return;
  registered = true;
  await ensureChannels();
  await push
    .registerBackgroundTask(BACKGROUND_TASK)
    .catch((error: unknown) => console.warn('[push] registerTaskAsync failed', error));
  const { granted } = await (askPermission ? push.requestPermission() : push.readPermission());
  if (!granted) {
    registered = false;
    return;
  }
  listen();
  deviceToken = await push.deviceToken();
  await syncToken();
}

/** Registers the device once while the app runs; only a missing permission lets a later call try again. Never rejects. */
export const initPushNotifications = (askPermission = true): Promise<void> =>
  register(askPermission).catch(() => undefined);

/** Reads the permission without asking for it. */
export async function peekOnboardingNotificationPermission(): Promise<PushPermission> {
  await ensureChannels();
  return push.readPermission();
}

async function askForNotifications(beforePrompt?: () => void): Promise<NotificationStatus> {
  let permission = await peekOnboardingNotificationPermission();
  if (!permission.granted && permission.canAskAgain) {
    beforePrompt?.();
    permission = await push.requestPermission();
  }
  if (!permission.granted) return 'denied';
  register(false).catch((error: unknown) => console.warn('[push] registration failed', error));
  return 'granted';
}

/** `beforePrompt` is called just before the system's dialog opens. Whoever asks meanwhile gets the same answer. */
export const requestOnboardingNotifications = (beforePrompt?: () => void): Promise<NotificationStatus> =>
  (onboardingRequest ??= askForNotifications(beforePrompt).finally(() => {
    onboardingRequest = null;
  }));
