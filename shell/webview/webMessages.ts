import { parseJsonRecord } from '@/service/utils/unknownValues';

export const QUINTARA_CLOSE_SCREEN_MESSAGE_TYPE = 'velta-quintara-close-screen';

/** A page asks for the screen that shows it to close. */
export function isQuintaraCloseScreenMessage(text?: string | null): boolean {
  return parseJsonRecord(text)?.type === QUINTARA_CLOSE_SCREEN_MESSAGE_TYPE;
}
