/**
 * Cuts a response that is still growing into its events. Every character is looked at once, however long an event is
 * and however small the pieces are in which it arrives.
 */
export function createEventReader() {
  let unfinished: string[] = [];
  let endsWithLineFeed = false;

  function take(lastPiece: string): string {
    const event = unfinished.length > 0 ? unfinished.join('') + lastPiece : lastPiece;
    unfinished = [];
    return event.trim();
  }

  /** The events that this piece completes; at the end of the response, an event without its blank line too. */
  return function read(piece: string, isEnd = false): string[] {
    const text = piece.includes('\r') ? piece.replace(/\r\n?/g, '\n') : piece;
    const events: string[] = [];
    let start = 0;
    if (endsWithLineFeed && text.startsWith('\n')) {
      events.push(take(''));
      start = 1;
    }
    for (let end = text.indexOf('\n\n', start); end >= 0; end = text.indexOf('\n\n', start)) {
      events.push(take(text.slice(start, end)));
      start = end + 2;
    }
    if (start < text.length) unfinished.push(text.slice(start));
    if (text) endsWithLineFeed = text.endsWith('\n');
    if (isEnd) events.push(take(''));
    return events.filter(Boolean);
  };
}

/** The data of an event; an event without data lines is taken whole, so that a bare JSON line counts too. */
export function eventData(event: string): string {
  if (!event.includes('\n')) return event.startsWith('data:') ? event.slice(5).trim() : event;
  const dataLines = event.split('\n').filter((line) => line.startsWith('data:'));
  if (dataLines.length === 0) return event;
  return dataLines
    .map((line) => line.slice(5).trim())
    .join('\n')
    .trim();
}
