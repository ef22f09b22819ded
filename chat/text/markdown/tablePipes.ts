/** A bar in inline code would end the table cell that the code stands in. */
export const escapeTablePipesInInlineCode = (text: string): string => escapeLines(text, false).text;

/** Lines within a fence stay as they are; `isFenced` tells whether the text begins, and ends, in one. */
export function escapeLines(text: string, isFenced: boolean): { text: string; isFenced: boolean } {
  let result = '';
  let copied = 0;
  let fenced = isFenced;
  // Lines without a backtick or tilde can neither change nor open a fence.
  const marks = /[`~]/g;
  for (let mark = marks.exec(text); mark; mark = marks.exec(text)) {
    const start = text.lastIndexOf('\n', mark.index) + 1;
    const lineFeed = text.indexOf('\n', mark.index);
    const end = lineFeed < 0 ? text.length : lineFeed;
    const line = text.slice(start, end);
    if (/^\s*(?:`{3}|~{3})/.test(line)) {
      fenced = !fenced;
    } else if (!fenced && line.includes('|') && line.includes('`')) {
      result += text.slice(copied, start) + escapePipes(line);
      copied = end;
    }
    marks.lastIndex = end;
  }
  return { text: result + text.slice(copied), isFenced: fenced };
}

function escapePipes(line: string): string {
  let escaped = '';
  let copied = 0;
  let hasCellBorder = false;
  let codeFence = 0;
  for (let at = 0; at < line.length; at += 1) {
    if (line[at] === '`') {
      const start = at;
      while (line[at + 1] === '`') at += 1;
      const length = at + 1 - start;
      if (codeFence === length) codeFence = 0;
      else if (codeFence === 0 && line.includes('`'.repeat(length), at + 1)) codeFence = length;
    } else if (line[at] === '\\') {
      if (line[at + 1] !== '`') at += 1;
    } else if (line[at] === '|' && codeFence === 0) {
      hasCellBorder = true;
    } else if (line[at] === '|') {
      escaped += `${line.slice(copied, at)}\\`;
      copied = at;
    }
  }
  return hasCellBorder ? escaped + line.slice(copied) : line;
}

/** Gives code outside a table its bars back. A backslash that stands in the text as it was written stays. */
export function pipeRestorer(written: string): (code: string) => string {
  let ownEscapes: Set<string> | undefined;
  return (code) => {
    if (!code.includes('\\|')) return code;
    ownEscapes ??= new Set(written.split('`').map((piece) => piece.trim()));
    const isOwn = code.split('`').every((piece) => !piece.includes('\\|') || ownEscapes!.has(piece.trim()));
    return isOwn ? code : code.replace(/\\\|/g, '|');
  };
}
