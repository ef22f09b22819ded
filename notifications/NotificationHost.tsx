/** Shows notices at the top of the app. There are none yet. */
export const NotificationHost = () => null;
