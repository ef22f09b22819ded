import { CARD_MARKER_REGEX, DEEPLINK_MARKER_REGEX } from './markers';

// Each alternative begins with its own character, so that the search skips ordinary text.
const CODE = /```[\s\S]*?(?:```|$)|`[^`\n]+`|~~~(?<=(?:^|\n) {0,3}~~~)[\s\S]*?(?:\n {0,3}~~~|$)/g;
// Two markers side by side hold "$$" where they meet.
export const CODE_OR_MARKER = new RegExp(
  `${CODE.source}|${CARD_MARKER_REGEX.source}|${DEEPLINK_MARKER_REGEX.source}`,
  'g',
);

const SYMBOLS = new Map(
  Object.entries({
    approx: '≈',
    times: '×',
    div: '÷',
    cdot: '·',
    pm: '±',
    mp: '∓',
    le: '≤',
    leq: '≤',
    ge: '≥',
    geq: '≥',
    ne: '≠',
    neq: '≠',
    to: '→',
    rightarrow: '→',
    Rightarrow: '⇒',
    leftarrow: '←',
    ldots: '…',
    dots: '…',
    cdots: '⋯',
    quad: ' ',
    qquad: '  ',
    infty: '∞',
    sum: '∑',
    prod: '∏',
    sqrt: '√',
    alpha: 'α',
    beta: 'β',
    gamma: 'γ',
    delta: 'δ',
    Delta: 'Δ',
    sigma: 'σ',
    mu: 'μ',
    pi: 'π',
    theta: 'θ',
    lambda: 'λ',
    rho: 'ρ',
  }),
);

const pairs = (from: string, to: string) => new Map(Array.from(from, (char, index) => [char, Array.from(to)[index]!]));
const SUPERSCRIPTS = pairs('0123456789+-n', '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻ⁿ');
const SUBSCRIPTS = pairs('0123456789+-', '₀₁₂₃₄₅₆₇₈₉₊₋');

/** The group in raised or lowered characters, or in brackets behind `mark` when one of them has no such form. */
function shifted(group: string, forms: Map<string, string>, mark: string): string {
  const chars = Array.from(group);
  return chars.every((char) => forms.has(char)) ? chars.map((char) => forms.get(char)).join('') : `${mark}(${group})`;
}

function fractionSide(side: string): string {
  const trimmed = side.trim();
  return /[\s+\-−*/()=×÷]/.test(trimmed) ? `(${trimmed})` : trimmed;
}

function resolveFractions(formula: string): string {
  let text = formula;
  // Each pass resolves the innermost fractions.
  for (let pass = 0; pass < 4 && /\\[dt]?frac\s*\{/.test(text); pass += 1) {
    text = text.replace(
      /\\[dt]?frac\s*\{([^{}]*)\}\s*\{([^{}]*)\}/g,
      (_fraction, top: string, bottom: string) => `${fractionSide(top)}/${fractionSide(bottom)}`,
    );
  }
  return text;
}

/** One formula, without its delimiters, as text that markdown leaves as it is. */
export function latexToPlainText(formula: string): string {
  const scripts = formula
    .trim()
    .replace(/\\(?:text|mathrm|mathbf|mathit|operatorname|textbf)\s*\{([^{}]*)\}/g, '$1')
    .replace(/\^\{([^{}]*)\}/g, (_group, inner: string) => shifted(inner, SUPERSCRIPTS, '^'))
    .replace(/_\{([^{}]*)\}/g, (_group, inner: string) => shifted(inner, SUBSCRIPTS, '_'));
  return resolveFractions(scripts)
    .replace(/\\sqrt\s*\{([^{}]*)\}/g, '√($1)')
    .replace(/\^([0-9n+-])/g, (_mark, char: string) => SUPERSCRIPTS.get(char)!)
    .replace(/_([0-9])/g, (_mark, char: string) => SUBSCRIPTS.get(char)!)
    .replace(/\\(?:left|right|bigg|Bigg|big|Big)(?![A-Za-z])\s*/g, '')
    .replace(/\\([%$#&{}_])/g, '$1')
    .replace(/\\[,;:!]|\\\\/g, ' ')
    .replace(/\\([A-Za-z]+)/g, (_command, name: string) => SYMBOLS.get(name) ?? name)
    .replace(/[{}]/g, '')
    .replace(/-/g, '−')
    .replace(/\s{2,}/g, ' ')
    .trim()
    .replace(/[*_`]/g, '\\$&');
}

/** Applies `change` to what lies between the matches of `kept`. */
function changeBetween(text: string, kept: RegExp, change: (piece: string) => string): string {
  let result = '';
  let end = 0;
  for (const match of text.matchAll(kept)) {
    result += change(text.slice(end, match.index)) + match[0];
    end = match.index + match[0].length;
  }
  return result + change(text.slice(end));
}

const displayFormula = (_formula: string, inner: string) => (inner.trim() ? `\n\n${latexToPlainText(inner)}\n\n` : '');

/** The chat sets no formulas: they become readable text. An unclosed one runs to the end, as it does while it streams. */
export function normalizeLatexMath(text: string): string {
  if (!text || !(text.includes('\\[') || text.includes('\\(') || text.includes('$$'))) return text;
  return changeBetween(text, CODE_OR_MARKER, (piece) =>
    piece
      .replace(/\\\[([\s\S]*?)(?:\\\]|$)/g, displayFormula)
      .replace(/\$\$([\s\S]*?)(?:\$\$|$)/g, displayFormula)
      .replace(/\\\(([\s\S]*?)(?:\\\)|$)/g, (_formula, inner: string) => latexToPlainText(inner))
      .replace(/\n{3,}/g, '\n\n'),
  );
}

/** Prices are no formulas. */
export function escapeSingleDollars(text: string): string {
  if (!text || !text.includes('$')) return text;
  return changeBetween(text, CODE, (piece) => piece.replace(/(?<![\\$])\$(?!\$)/g, '\\$&'));
}
