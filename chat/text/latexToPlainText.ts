/** Each of the usual commands with its symbol. */
export const BASIC_SYMBOLS = new Map([
  ...Array.from(
    `approx ≈ times × div ÷ cdot · pm ± mp ∓ le ≤ leq ≤ ge ≥ geq ≥ ne ≠ neq ≠ to → rightarrow → Rightarrow ⇒ leftarrow ←
    ldots … dots … cdots ⋯ infty ∞ sum ∑ prod ∏ sqrt √ alpha α beta β gamma γ delta δ Delta Δ sigma σ mu μ pi π theta θ
    lambda λ rho ρ`.matchAll(/(\w+) (\S+)/g),
    ([, name, symbol]) => [name!, symbol!] as const,
  ),
  ['quad', ' '],
  ['qquad', '  '],
]);

const pairs = (from: string, to: string) => new Map(Array.from(from, (char, index) => [char, Array.from(to)[index]!]));
export const SUPERSCRIPTS = pairs('0123456789+-n', '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻ⁿ');
export const SUBSCRIPTS = pairs('0123456789+-', '₀₁₂₃₄₅₆₇₈₉₊₋');

const TEXT_COMMAND = /\\(?:text|mathrm|mathbf|mathit|operatorname|textbf)\s*\{([^{}]*)\}/g;
const FRACTION = /\\[dt]?frac\s*\{([^{}]*)\}\s*\{([^{}]*)\}/g;
const FRACTION_DEPTH = 4;

/** A group in raised or lowered characters, or in brackets when one of them has no such form. */
const shifted = (forms: Map<string, string>) => (script: string, group: string) =>
  Array.from(group).every((char) => forms.has(char))
    ? Array.from(group, (char) => forms.get(char)).join('')
    : `${script[0]}(${group})`;

const side = (text: string) => (/[\s+\-−*/()=×÷]/.test(text.trim()) ? `(${text.trim()})` : text.trim());

/** One formula, without its delimiters, in plain characters. Of commands that are not usual the names stay. */
export function latexToPlainText(formula: string): string {
  let text = formula
    .trim()
    .replace(TEXT_COMMAND, '$1')
    .replace(/\^\{([^{}]*)\}/g, shifted(SUPERSCRIPTS))
    .replace(/_\{([^{}]*)\}/g, shifted(SUBSCRIPTS));
  // From the inside out.
  for (let depth = 0; depth < FRACTION_DEPTH; depth += 1) {
    text = text.replace(FRACTION, (_fraction, top: string, bottom: string) => `${side(top)}/${side(bottom)}`);
  }
  return text
    .replace(/\\sqrt\s*\{([^{}]*)\}/g, '√($1)')
    .replace(/\^([0-9n+-])/g, (_script, char: string) => SUPERSCRIPTS.get(char)!)
    .replace(/_([0-9])/g, (_script, char: string) => SUBSCRIPTS.get(char)!)
    .replace(/\\(?:(?:left|right)(?!\w*arrow)|[Bb]igg?)\s*/g, '')
    .replace(/\\([%$#&{}_])/g, '$1')
    .replace(/\\[,;:!]|\\\\/g, ' ')
    .replace(/\\([A-Za-z]+)/g, (_command, name: string) => BASIC_SYMBOLS.get(name) ?? name)
    .replace(/[{}]/g, '')
    .replace(/-/g, '−')
    .replace(/\s{2,}/g, ' ')
    .trim()
    .replace(/[*_`]/g, '\\$&');
}
