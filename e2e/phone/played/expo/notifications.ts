import type { Play } from '../../device/libraries';

/** A journey delivers a push through `device.emitterOf('ExpoNotificationsEmitter')`. */
const play: Play = ({ own, permissions }) => {
  const none = async () => own([]);
  return {
    expoModules: {
      ExpoNotificationPermissionsModule: {
        getPermissionsAsync: permissions.notifications.read,
        requestPermissionsAsync: permissions.notifications.ask,
      },
      ExpoPushTokenManager: { getDevicePushTokenAsync: async () => 'push-token-of-the-played-phone' },
      ExpoNotificationsEmitter: { getLastNotificationResponse: () => null },
      ExpoNotificationScheduler: {
        scheduleNotificationAsync: async (identifier: string) => identifier,
        getAllScheduledNotificationsAsync: none,
      },
      ExpoNotificationPresenter: { getPresentedNotificationsAsync: none },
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
