import { GRANTED } from '../../device/expoObjects';
import type { Play } from '../../device/libraries';

const UNDECIDED = { ...GRANTED, status: 'undetermined', granted: false };

/** A journey delivers a push through `device.emitterOf('ExpoNotificationsEmitter')`. */
const play: Play = ({ own, settings }) => {
  let permission = settings.allowsNotifications ? UNDECIDED : GRANTED;
  const none = async () => own([]);
  return {
    expoModules: {
      ExpoNotificationPermissionsModule: {
        getPermissionsAsync: async () => own(permission),
        async requestPermissionsAsync() {
          await settings.allowsNotifications;
          permission = GRANTED;
          return own(permission);
        },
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
