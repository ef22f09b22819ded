/**
 * The content of two single dollars that hug it. Behind a word only a command, a power or an index can follow, as in
 * "10$^6$": the dollars of "from 5$ to 6$" belong to their numbers.
 */
const OPENER = String.raw`(?<![\\$])\$(?:(?<!\w\$)(?![\s$])|(?=[\^_]|\\[A-Za-z%]))`;
const PAIR = new RegExp(
  String.raw`${OPENER}((?:\\[^]|[^$\\\n\x60]){1,300}?)(?<!\s)\$(?=(?:st|nd|rd|th|s)?(?:[^\w$]|$))`,
  'g',
);
const OPEN = new RegExp(String.raw`${OPENER}((?:\\[^]|[^$\\\n\x60])*\\?)$`);

/** Some answers set formulas apart by blanks: "$ \frac{1}{2} $". No price holds a command or begins with "x =". */
const SPACED_PAIR =
  /(?<![\\$\w])\$[ \t](?=[A-Za-z]\w? ?=|(?:\\[^]|[^$\\\n\x60]){0,300}?\\[A-Za-z])((?:\\[^]|[^$\\\n\x60]){1,300}?)[ \t]\$(?![\w$])/g;
const SPACED_OPEN = /(?<![\\$\w])\$[ \t](?=(?:\\[A-Za-z]|[A-Za-z]\w? ?=)(?:\\[^]|[^$\\\n\x60])*\\?$)/;

const COMMAND = /\\[A-Za-z]/;
const OTHER_FORMULA = /\\[()[\]]/;
const CELL_BORDER = /^[^(]*\s\|\s/;
/** Between two prices stand words, and brackets that belong to the sentence. */
const PROSE = /(?:^|\s)[A-Za-z]{2,}\s+(?:[A-Za-z]{2,}|\d)|[\u3000-\u9fff\uff00-\uffef]|^[^(]*\)|\([^)]*$/;
const ESCAPE_OR_SCRIPT = /\\[%,;:!${} ]|\{,\}|\^|^_/;
const INDEX = /(?<![A-Za-z\d_])[A-Za-z]{1,4}_(?:\{|\d|[A-Za-z](?![A-Za-z\d_]))/;
const VALUE = /^(?:[-−+±]?\d[\d.,]*(?:%|:\d[\d.]*)?|[A-Za-zΑ-ω]\d?'?(?:\([\w, |]+\))?)$/;
/** "r = 5" and "S - K", but not the range "5-6". */
const EQUATION = /^[(|-]?[A-Za-z][\w'()|]*\s?[-−+*/=<>≤≥≈][\w\s.,()+*/=<>≤≥≈'%−-]{0,60}(?<=[\w)%'])$/;
/** "100/5 = 20" and "2x + 1 = 5", but not "1 = 7.8 HK". */
const SUM = /^(?=.{0,60}[=<>≤≥≈])(?:[\d\s.,()+*/=<>≤≥≈'%−-]|(?<![A-Za-z])[a-z](?![A-Za-z]))+(?<=[\w)%'])$/;
/** Nobody writes a price like this. */
const BEGINS_FORMULA = /\\[A-Za-z]|^[\\^_]|^[A-Za-z]\w?(?:\s?=|[\^_])|^[a-z](?:\s|[-+*/<>])|^\d+(?:\\,|\{,)/;
const BEGINS_WITH_PRICE = /^\d[^\\]*?(?:\s[A-Za-z]{2,}|[\u3000-\u9fff\uff00-\uffef])/;

function isFormula(content: string): boolean {
  if (OTHER_FORMULA.test(content) || CELL_BORDER.test(content)) return false;
  if (COMMAND.test(content)) return true;
  return (
    !PROSE.test(content) && [ESCAPE_OR_SCRIPT, INDEX, VALUE, EQUATION, SUM].some((pattern) => pattern.test(content))
  );
}

const isOpenFormula = (content: string) =>
  BEGINS_FORMULA.test(content) && !OTHER_FORMULA.test(content) && !BEGINS_WITH_PRICE.test(content);

/** Writes formulas between single dollars with the delimiters that only formulas have. Prices stay. */
export function delimitDollarFormulas(written: string, isComplete: boolean): string {
  const paired = /\$[ \t]/.test(written) ? written.replace(SPACED_PAIR, '$$$1$$') : written;
  const text = isComplete ? paired : paired.replace(SPACED_OPEN, '$$');
  let result = '';
  let copied = 0;
  PAIR.lastIndex = 0;
  for (let pair = PAIR.exec(text); pair; pair = PAIR.exec(text)) {
    const { 0: dollars, 1: content = '', index: at } = pair;
    // At the end "$d$" may yet begin a marker, and "$d$st" too.
    const isMarker = dollars === '$d$' && /^\w*$/.test(text.slice(at + dollars.length));
    if (isMarker || !isFormula(content)) {
      PAIR.lastIndex = at + 1;
      continue;
    }
    result += `${text.slice(copied, at)}\\(${content}\\)`;
    copied = at + dollars.length;
  }
  const rest = text.slice(copied);
  if (isComplete) return result + rest;
  const open = OPEN.exec(rest);
  if (!open) return result + rest;
  if (isOpenFormula(open[1]!)) return `${result}${rest.slice(0, open.index)}\\(${open[1]}`;
  // One letter may be all of a formula, or begin the name of a stock.
  return result + (/^[A-Za-z]$/.test(open[1]!) ? rest.slice(0, open.index) : rest);
}
