import { DEEPLINK_MARKER_REGEX, deeplinkPayloadToLabel, findMarkdownLinks, upToLast } from '@/chat/engine/markupLabels';

export { toUserEditableMessageText } from '@/chat/engine/markupLabels';

/** Markup of a stored user message, and the plain text that stands for it while it is edited. */
export interface UserMessageStructuredRef {
  raw: string;
  label: string;
}

const APP_ADDRESS = /^(?:quintara|vorezirevid|rizuvad):\/\//i;
const WORD_CHARACTER = /[A-Za-z0-9._-]/;
const SIMPLE_LABEL = /^[A-Za-z0-9._-]+$/;

export function extractUserMessageStructuredRefs(message: string): UserMessageStructuredRef[] {
  const found: (UserMessageStructuredRef & { index: number })[] = [];
  for (const { 0: raw, 1: payload, index } of upToLast(message, '$/d$').matchAll(DEEPLINK_MARKER_REGEX)) {
    found.push({ raw, label: deeplinkPayloadToLabel(payload!), index });
  }
  for (const { raw, label, address, index } of findMarkdownLinks(message)) {
    if (APP_ADDRESS.test(address.trim())) found.push({ raw, label, index });
  }
  return found
    .filter(({ label }) => label)
    .sort((a, b) => a.index - b.index)
    .map(({ raw, label }) => ({ raw, label }));
}

/** A label like a symbol must stand as a whole word; any other is found anywhere. */
export function indexOfRestorableLabel(text: string, label: string): number {
  if (!text || !label) return -1;
  let index = text.indexOf(label);
  if (!SIMPLE_LABEL.test(label)) return index;
  const isWord = (char: string) => WORD_CHARACTER.test(char);
  while (index >= 0 && (isWord(text.charAt(index - 1)) || isWord(text.charAt(index + label.length)))) {
    index = text.indexOf(label, index + 1);
  }
  return index;
}

/** Puts the former markup back in place of each label that the person has left in the text. */
export function restoreUserMessageStructuredRefs(
  source: string | null | undefined,
  edited: string | null | undefined,
): string {
  // The longest first, so that "AAPL call" is not taken apart by "AAPL".
  const refs = extractUserMessageStructuredRefs(source ?? '').sort((a, b) => b.label.length - a.label.length);
  // Restored markup becomes a piece of its own, in which later labels are not looked for.
  const pieces = [{ text: edited ?? '', restored: false }];
  for (const { raw, label } of refs) {
    const at = pieces.findIndex(({ text, restored }) => !restored && indexOfRestorableLabel(text, label) >= 0);
    if (at < 0) continue;
    const { text } = pieces[at]!;
    const index = indexOfRestorableLabel(text, label);
    pieces.splice(
      at,
      1,
      { text: text.slice(0, index), restored: false },
      { text: raw, restored: true },
      { text: text.slice(index + label.length), restored: false },
    );
  }
  return pieces.map(({ text }) => text).join('');
}
