import { decodeComponent } from '@/service/utils/unknownValues';

/** `$d$payload$/d$`. */
export const DEEPLINK_MARKER_REGEX = /\$d\$([\s\S]*?)\$\/d\$/g;

const MARKDOWN_LINK = /\[((?:\\\]|[^\]\n])*)\]\(([^)\n]*)\)/g;

// Where no link begins at a bracket, none begins at a later one of the same label: the label is passed over.
const LINK_OR_LABEL = new RegExp(String.raw`${MARKDOWN_LINK.source}|\[(?:\\\]|[^\]\n])*`, 'g');

/** The text up to its last `closer`. Behind that, a pattern would search to the end once for each opener. */
export function upToLast(text: string, closer: string): string {
  const at = text.lastIndexOf(closer);
  return at < 0 ? '' : text.slice(0, at + closer.length);
}

export function replaceDeeplinkMarkers(text: string, replace: (payload: string) => string): string {
  const closed = upToLast(text, '$/d$');
  return (
    closed.replace(DEEPLINK_MARKER_REGEX, (_marker, payload: string) => replace(payload)) + text.slice(closed.length)
  );
}

interface MarkdownLink {
  raw: string;
  label: string;
  address: string;
  index: number;
}

/** The matches of `MARKDOWN_LINK`, in a time that grows with the text and no faster. */
export function findMarkdownLinks(text: string): MarkdownLink[] {
  const links: MarkdownLink[] = [];
  let lineStart = 0;
  for (const line of text.split('\n')) {
    for (const { 0: raw, 1: label = '', 2: address, index } of upToLast(line, ')').matchAll(LINK_OR_LABEL)) {
      if (address !== undefined) links.push({ raw, label: unescapeLabel(label), address, index: lineStart + index });
    }
    lineStart += line.length + 1;
  }
  return links;
}

const unescapeLabel = (label: string) => label.replace(/\\([\\[\]()])/g, '$1');

export function deeplinkPayloadToLabel(payload: string): string {
  const trimmed = payload.trim();
  const symbol = /(?:^|&)symbol=([^&]+)/i.exec(trimmed)?.[1];
  if (symbol) return decodeComponent(symbol) ?? symbol;
  return trimmed.split('&', 1)[0]!;
}

/** A question as its author reads it: links and markers give way to their labels. */
export function toUserEditableMessageText(message: string | null | undefined): string {
  const text = replaceDeeplinkMarkers(message ?? '', deeplinkPayloadToLabel);
  let result = '';
  let copied = 0;
  for (const { raw, label, index } of findMarkdownLinks(text)) {
    result += text.slice(copied, index) + label;
    copied = index + raw.length;
  }
  return result + text.slice(copied);
}
