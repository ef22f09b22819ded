import type { Play } from '../../device/libraries';

/** A journey delivers a push through `device.emitterOf('ExpoNotificationsEmitter')`. */
const play: Play = ({ own, permissions, settings }) => {
  const none = async () => own([]);
  const { tray } = settings;
  return {
    expoModules: {
      ExpoNotificationPermissionsModule: {
        getPermissionsAsync: permissions.notifications.read,
        requestPermissionsAsync: permissions.notifications.ask,
      },
      ExpoPushTokenManager: { getDevicePushTokenAsync: async () => 'push-token-of-the-played-phone' },
      ExpoNotificationsEmitter: { getLastNotificationResponse: () => null },
      ExpoNotificationScheduler: {
        async scheduleNotificationAsync(identifier: string, content: object) {
          tray.set(identifier, { date: Date.now(), request: { identifier, content, trigger: null } });
          return identifier;
        },
        getAllScheduledNotificationsAsync: none,
      },
      ExpoNotificationPresenter: {
        getPresentedNotificationsAsync: async () => own([...tray.values()]),
        dismissNotificationAsync: async (identifier: string) => void tray.delete(identifier),
      },
      ExpoNotificationChannelManager: { getNotificationChannelsAsync: none },
      ExpoNotificationChannelGroupManager: {},
      ExpoNotificationCategoriesModule: {},
      ExpoNotificationsHandlerModule: {},
      ExpoBackgroundNotificationTasksModule: {},
      ExpoBadgeModule: {},
      ExpoTopicSubscriptionModule: {},
      NotificationsServerRegistrationModule: {},
    },
  };
};

export default play;
