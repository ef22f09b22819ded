export const QUINTARA_CLOSE_SCREEN_MESSAGE_TYPE = 'velta-quintara-close-screen';

/** A page asks for the screen that shows it to close. */
export function isQuintaraCloseScreenMessage(text?: string | null): boolean {
  try {
    const message: unknown = JSON.parse(text ?? '');
    return (message as { type?: unknown } | null)?.type === QUINTARA_CLOSE_SCREEN_MESSAGE_TYPE;
  } catch {
    return false;
  }
}
