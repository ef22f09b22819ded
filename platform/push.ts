import * as Notifications from 'expo-notifications';
import { defineTask } from 'expo-task-manager';

export interface PushPermission {
  granted: boolean;
  canAskAgain: boolean;
}

interface PushChannel {
  id: string;
  name: string;
  importance: 'default' | 'max';
}

export interface DeliveredNotification {
  identifier: string;
  title?: string | null;
  body?: string | null;
  data?: Record<string, unknown> | null;
}

interface LocalNotification {
  /** A later notification with the same identifier replaces this one. */
  identifier: string;
  channelId: string;
  title?: string;
  subtitle?: string;
  body?: string;
  data: Record<string, unknown>;
}

/** What the system hands to the background task: a push, a tap on a notification, or an error. */
export interface BackgroundDelivery {
  data?: unknown;
  error?: unknown;
}

export interface PushFacility {
  setChannel(channel: PushChannel): Promise<void>;
  readPermission(): Promise<PushPermission>;
  /** Opens the system's dialog, where it may still ask. */
  requestPermission(): Promise<PushPermission>;
  deviceToken(): Promise<string>;
  onTokenChange(listener: (token: string) => void): void;
  present(notification: LocalNotification): Promise<void>;
  presented(): Promise<DeliveredNotification[]>;
  dismiss(identifier: string): Promise<void>;
  /** Decides for each notification that arrives while the app runs whether it shows, with sound and without a badge. */
  setForegroundRule(shouldShow: (notification: DeliveredNotification) => Promise<boolean>): void;
  onReceived(listener: (notification: DeliveredNotification) => void): void;
  onResponse(listener: () => void): void;
  /** Must run while the bundle loads: the system may start the app for this task alone. */
  defineBackgroundTask(name: string, run: (delivery: BackgroundDelivery) => Promise<void>): void;
  registerBackgroundTask(name: string): Promise<void>;
}

const permissionOf = ({ granted, canAskAgain }: Notifications.NotificationPermissionsStatus): PushPermission => ({
  granted,
  canAskAgain: canAskAgain !== false,
});

const delivered = ({ request: { identifier, content } }: Notifications.Notification): DeliveredNotification => ({
  identifier,
  title: content.title,
  body: content.body,
  data: content.data,
});

export const push: PushFacility = {
  setChannel: async ({ id, name, importance }) => {
    const { DEFAULT, MAX } = Notifications.AndroidImportance;
    await Notifications.setNotificationChannelAsync(id, { name, importance: importance === 'max' ? MAX : DEFAULT });
  },
  readPermission: async () => permissionOf(await Notifications.getPermissionsAsync()),
  requestPermission: async () =>
    permissionOf(
      await Notifications.requestPermissionsAsync({ ios: { allowAlert: true, allowSound: true, allowBadge: false } }),
    ),
  deviceToken: async () => String((await Notifications.getDevicePushTokenAsync()).data),
  onTokenChange: (listener) => void Notifications.addPushTokenListener(({ data }) => listener(String(data))),
  present: async ({ identifier, channelId, ...content }) => {
    await Notifications.scheduleNotificationAsync({ identifier, content, trigger: { channelId } });
  },
  presented: async () => (await Notifications.getPresentedNotificationsAsync()).map(delivered),
  dismiss: (identifier) => Notifications.dismissNotificationAsync(identifier),
  setForegroundRule: (shouldShow) =>
    Notifications.setNotificationHandler({
      handleNotification: async (notification) => {
        const show = await shouldShow(delivered(notification));
        return { shouldShowBanner: show, shouldShowList: show, shouldPlaySound: show, shouldSetBadge: false };
      },
    }),
  onReceived: (listener) =>
    void Notifications.addNotificationReceivedListener((notification) => listener(delivered(notification))),
  onResponse: (listener) => void Notifications.addNotificationResponseReceivedListener(listener),
  defineBackgroundTask: (name, run) => defineTask(name, run),
  registerBackgroundTask: async (name) => {
    await Notifications.registerTaskAsync(name);
  },
};
