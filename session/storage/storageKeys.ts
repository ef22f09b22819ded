const PREFIX = '@velta_native/';

export const THEME_MODE_KEY = `${PREFIX}theme_mode`;
export const LOCALE_KEY = `${PREFIX}locale`;
export const TOOL_PROCESS_EXPANDED_KEY = `${PREFIX}tool_process_expanded`;
export const INSTALL_SESSION_KEY = `${PREFIX}install_session`;
export const PERSISTED_APP_ENV_KEY = `${PREFIX}persisted_app_env`;
export const DOWNLOAD_CHANNEL_BOUND_KEY = `${PREFIX}sensors_download_channel`;
export const PENDING_INVITE_CODE_KEY = `${PREFIX}pending_invite_code`;
export const INSTALL_ATTRIBUTION_KEY = `${PREFIX}install_attribution`;
export const APP_INSTALL_SENT_KEY = `${PREFIX}app_install_sent`;
export const APP_FIRST_OPEN_SENT_KEY = `${PREFIX}app_first_open_sent`;

export const userProfileCacheKey = (userId: string) => `${PREFIX}user_profile:${userId}`;
export const privacyPolicyAgreeCacheKey = (userId: string) => `${PREFIX}privacy_policy_agree:${userId}`;
export const notificationEventsCursorKey = (userId: string) => `${PREFIX}notification_events_cursor:${userId}`;
