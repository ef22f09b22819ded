import { isQuintaraFlowCallbackUrl, isQuintaraOAuthCallbackUrl } from '@/session/deepLinks';
import { parseAllowedWebUrl } from '@/shell/webview/webAddress';
import { readBridgeMessage } from '@/shell/webview/webMessages';

export const QUINTARA_OAUTH_WEB_MESSAGE_TYPE = 'velta-oauth-callback';
export const QUINTARA_FLOW_WEB_MESSAGE_TYPE = 'velta-quintara-flow-callback';
export const QUINTARA_FLOW_OPEN_URL_MESSAGE_TYPE = 'velta-quintara-open-url';

function urlOfMessage(text: unknown, type: string) {
  const message = readBridgeMessage(text);
  return message?.type === type ? message.url : undefined;
}

/** The callback with which the page of the link ends. */
export function parseQuintaraOAuthWebMessage(text?: string | null): string | null {
  const url = urlOfMessage(text, QUINTARA_OAUTH_WEB_MESSAGE_TYPE);
  return url && isQuintaraOAuthCallbackUrl(url) ? url : null;
}

/** The callback with which a hosted flow ends. */
export function parseQuintaraFlowWebMessage(text?: string | null): string | null {
  const url = urlOfMessage(text, QUINTARA_FLOW_WEB_MESSAGE_TYPE);
  return url && isQuintaraFlowCallbackUrl(url) ? url : null;
}

/** The web page that a hosted flow wants opened above itself. */
export const parseQuintaraFlowOpenUrlMessage = (text?: string | null) =>
  parseAllowedWebUrl(urlOfMessage(text, QUINTARA_FLOW_OPEN_URL_MESSAGE_TYPE));
