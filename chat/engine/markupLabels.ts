import { decodeComponent } from '@/service/utils/unknownValues';

/** `$d$payload$/d$`. */
export const DEEPLINK_MARKER_REGEX = /\$d\$([\s\S]*?)\$\/d\$/g;

export const MARKDOWN_LINK = /\[((?:\\\]|[^\]\n])*)\]\(([^)\n]*)\)/g;

export const unescapeLabel = (label: string) => label.replace(/\\([\\[\]()])/g, '$1');

export function deeplinkPayloadToLabel(payload: string): string {
  const trimmed = payload.trim();
  const symbol = /(?:^|&)symbol=([^&]+)/i.exec(trimmed)?.[1];
  if (symbol) return decodeComponent(symbol) ?? symbol;
  return trimmed.split('&', 1)[0]!;
}

/** A question as its author reads it: links and markers give way to their labels. */
export function toUserEditableMessageText(message: string | null | undefined): string {
  return (message ?? '')
    .replace(DEEPLINK_MARKER_REGEX, (_marker, payload: string) => deeplinkPayloadToLabel(payload))
    .replace(MARKDOWN_LINK, (_link, label: string) => unescapeLabel(label));
}
