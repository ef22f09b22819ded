/** Switch on to follow the stream in the console. */
export const NOTIFICATION_DEBUG: boolean = false;

export function notificationLog(...details: unknown[]) {
  if (NOTIFICATION_DEBUG) console.info('[notifications]', ...details);
}

export function notificationWarn(...details: unknown[]) {
  if (NOTIFICATION_DEBUG) console.warn('[notifications]', ...details);
}

/** The ticket opens the stream for whoever has it. */
export const redactNotificationUrl = (url: string) => url.replace(/([?&]ticket=)[^&]*/i, '$1***');
