import { parseBindBrokerLink } from '@/chat/text/markers';
import { isQuintaraAuthLink, parseQuintaraFlowLink, type QuintaraFlowLink } from '@/quintara-link/appLinks';
import { isWebAddress, parseAllowedWebUrl } from '@/shell/webview/webAddress';

/** Where a link of an answer leads. */
type ChatLinkTarget =
  | { kind: 'quintaraAuth' | 'bindBroker' }
  | { kind: 'quintaraFlow'; flow: QuintaraFlowLink }
  | { kind: 'web'; address: string }
  | { kind: 'system'; address: string };

/** A plain web address stays as it is; only one that came encoded is decoded. */
export const readWebAddress = (url: string): string | null => (isWebAddress(url) ? url : parseAllowedWebUrl(url));

export function resolveChatLink(url?: string | null): ChatLinkTarget | undefined {
  const link = url?.trim();
  if (!link) return undefined;
  if (isQuintaraAuthLink(link)) return { kind: 'quintaraAuth' };
  if (parseBindBrokerLink(link)) return { kind: 'bindBroker' };
  const flow = parseQuintaraFlowLink(link);
  if (flow) return { kind: 'quintaraFlow', flow };
  const address = readWebAddress(link);
  return address ? { kind: 'web', address } : { kind: 'system', address: link };
}
