/** One or two stars, and as much of the text on both sides as decides what they are. */
interface Run {
  at: number;
  length: number;
  before: string;
  after: string;
}

const REACH = 24;
/** Most texts hold no star that could be an operator. The pattern begins with the star, which is found fast. */
const HINT = /\*(?:(?<=[A-Za-z0-9%)）]\*\*?|\p{L}\*)[-−+\w\\$¥￥€£(（√]|(?<=[\p{L}\d%]\*|[)）]\*\*?)\p{L})/u;
/** Stars in code and escaped ones are no marks. */
const CODE_OR_STARS = /\\[^]|`[^`]*`|\*+/g;

/** "100股", "1.5%" */
const AMOUNT = /\d\s?(?:%|\p{L}{0,4})$/u;
/** What has a power: "1.05", "rate", but not the name in "沪深300**3.2%**". */
const BASE = /(?:(?<![\p{L}\d.,])(?:[\d.,]+|[a-z_]+)|\d\.\d+)$/u;
/** "(1+r)" and "x" are multiplied and have powers. */
const SUM = /[\p{L}\w%)）]\s*[-−+*/×÷]\s*[\p{L}\w.]+%?[)）]$/u;
const VARIABLE = /(?<![\p{L}\d])[A-Za-zΑ-ω]$/u;
const NUMBER = /^[-−+]?[(（]?[-−+]?(?:[A-Z]{0,3}\\?[$¥￥€£])?\d/;
const OPENING_SUM = /^[-−+]?[(（][\p{L}\w.%]+\s*[-−+*/×÷]/u;
/** No power is a percentage: "S&P 500**1.2%**". */
const EXPONENT = /^[-−+]?(?:\d{1,3}(?:\.\d+)?(?![\d%]|[.,]\d)|[A-Za-z](?![A-Za-z]))/;
/** Follows an operator in the same product. */
const IN_PRODUCT = /\*(?:[\w\\$¥￥€£.,%Α-ω√]+\p{L}{0,2}|\w*[(（][^()（）*]*[)）])$/u;
/** Behind "=", words are multiplied too: "市值=股价*总股本". */
const IN_EQUATION = /[=＝≈]\s?(?:[^\s，。；：、！？;,)）]|[)）](?!\p{L})|,\d|\s[-−+*/×÷]\s)*(?<=[\p{L}\d%)）])$/u;

const isAmount = ({ length, before }: Run) =>
  [length === 1 ? AMOUNT : BASE, SUM, VARIABLE].some((pattern) => pattern.test(before));
/** "2023**5.2亿" */
const followsYear = ({ before, after }: Run) => /(?<![\d.])\d+$/.test(before) && /^\d[\d.]*\p{L}/u.test(after);
const splitsNumber = ({ before, after }: Run) => /\d$/.test(before) && /^\d/.test(after);
const isInEquation = (run: Run) =>
  IN_EQUATION.test(run.before) && (run.length === 1 || (/[)）]$/.test(run.before) && isAmount(run)));

/** Stands between two operands, without a blank. */
function isJoint(run: Run): boolean {
  const { length, before, after } = run;
  if (/^\p{L}/u.test(after) && isInEquation(run)) return true;
  if (length === 2) return (EXPONENT.test(after) || OPENING_SUM.test(after)) && (/\w$/.test(before) || isAmount(run));
  if (NUMBER.test(after)) return /[\p{L}\d%)）]$/u.test(before);
  if (/^[A-Za-zΑ-ω√]/.test(after) && /[\wΑ-ω)）]$/.test(before)) return true;
  return OPENING_SUM.test(after) && isAmount(run);
}

const mayClose = ({ before }: Run) => /\S$/.test(before);
const onlyCloses = (run: Run) =>
  mayClose(run) &&
  !isJoint(run) &&
  (!run.after || (/[^，、；]$/.test(run.before) && /^(?:[^\P{P}\p{Ps}\p{Pi}\p{Pd}\\]|\s)/u.test(run.after)));

/**
 * Where the stars of products and powers begin, as in "100股*150元" and "1.05**2". Stars between two operands are
 * such, unless they make a pair with a mark beside them: "2024年*35%*的", "涨幅*3倍*5日".
 */
export function operatorStars(text: string, from = 0): Set<number> {
  const operators = new Set<number>();
  if (!HINT.test(text)) return operators;
  const runs: Run[] = [];
  CODE_OR_STARS.lastIndex = from;
  for (let match = CODE_OR_STARS.exec(text); match; match = CODE_OR_STARS.exec(text)) {
    const { 0: stars, index: at } = match;
    const end = at + stars.length;
    if (stars[0] !== '*' || stars.length > 2) continue;
    const before = text.slice(Math.max(from, at - REACH), at);
    runs.push({ at, length: stars.length, before, after: text.slice(end, end + REACH) });
  }
  for (const length of [1, 2]) {
    const same = runs.filter((run) => run.length === length);
    let isOpen = false;
    let isFormula = false;
    same.forEach((run, index) => {
      const next = same[index + 1];
      const isOperator = isJoint(run) && (isOpen ? staysOpen(run, next) : !opens(text, run, next, isFormula));
      if (isOperator) operators.add(run.at);
      else isOpen = isOpen ? !mayClose(run) : /^\S/.test(run.after);
      isFormula = isOperator;
    });
  }
  return operators;
}

/** Whether emphasis that is open goes on behind the run. No number is emphasised in part, and no sum. */
const staysOpen = (run: Run, next?: Run) =>
  splitsNumber(run) || /[+=][^*]*$/.test(run.before) || (next !== undefined && onlyCloses(next));

function opens(text: string, run: Run, next: Run | undefined, isFormula: boolean): boolean {
  if (run.length === 1 && splitsNumber(run) && isAmount(run)) return false;
  if (isFormula && IN_PRODUCT.test(run.before)) return false;
  if (isInEquation(run)) return next !== undefined && onlyCloses(next);
  if (!next || !mayClose(next)) {
    return (
      !isFormula && (run.length === 1 ? !isAmount(run) && !/\w$/.test(run.before) : !isAmount(run) || followsYear(run))
    );
  }
  const content = text.slice(run.at + run.length, next.at);
  const isWord = !/.\+|[\s=≈;，、；：。]|,(?!\d)|^[^(（]*[)）]/.test(content);
  if (isAmount(run))
    return !isJoint(next) && (isWord || (onlyCloses(next) && !isAmount(next) && !/[=≈]/.test(content)));
  // "price*100*fee": without a blank on either side, English has no emphasis.
  const isEnglish = run.length === 1 && /[A-Za-z]$/.test(run.before) && /^[\w\\$]/.test(next.after);
  return isWord && !(isEnglish && /^[ -~]+$/.test(content)) ? true : !isJoint(next);
}
