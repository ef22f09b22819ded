import { parseJsonRecord } from '@/service/utils/unknownValues';

export const QUINTARA_CLOSE_SCREEN_MESSAGE_TYPE = 'velta-quintara-close-screen';

/** What a web page posts to the app, as JSON. The app never answers. */
export interface WebViewBridgeMessage {
  type: string;
  /** The page's own address, or one that it wants handled. */
  url?: string;
}

export function readBridgeMessage(text: unknown): WebViewBridgeMessage | undefined {
  const { type, url } = parseJsonRecord(text) ?? {};
  return typeof type === 'string' ? { type, url: typeof url === 'string' ? url : undefined } : undefined;
}

/** A page asks for the screen that shows it to close. */
export function isQuintaraCloseScreenMessage(text?: string | null): boolean {
  return readBridgeMessage(text)?.type === QUINTARA_CLOSE_SCREEN_MESSAGE_TYPE;
}
