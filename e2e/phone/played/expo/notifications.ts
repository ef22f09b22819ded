import { GRANTED } from '../../device/expoObjects';
import type { Play } from '../../device/libraries';

/** A journey delivers a push through `device.emitterOf('ExpoNotificationsEmitter')`. */
const play: Play = ({ own }) => {
  const granted = async () => own(GRANTED);
  const none = async () => own([]);
  return {
    expoModules: {
      ExpoNotificationPermissionsModule: { getPermissionsAsync: granted, requestPermissionsAsync: granted },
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
