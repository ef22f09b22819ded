/** One or two stars, and as much of the text on both sides as decides what they are. */
interface Run {
  at: number;
  length: number;
  before: string;
  after: string;
}

const REACH = 24;
/** Most texts hold no star that could be an operator. The pattern begins with the star, which is found fast. */
const HINT = /\*(?<=[A-Za-z0-9%)）]\*\*?|\p{L}\*)[-−+\w\\$¥￥€£(（]/u;
/** Stars in code and escaped ones are no marks. */
const CODE_OR_STARS = /\\[^]|`[^`]*`|\*+/g;

const BRACKETED_SUM = String.raw`[\w%)）]\s*[-−+*/×÷]\s*[\w.]+%?[)）]`;
const VARIABLE = String.raw`(?<![\p{L}\d])[A-Za-z]`;
/** What is multiplied: "100股", "1.5%", "x". */
const AMOUNT = new RegExp(String.raw`(?:\d\s?(?:%|\p{L}{0,4})|${BRACKETED_SUM}|${VARIABLE})$`, 'u');
/** What has a power: "1.05", "(1+r)", "rate", but not the name in "AAPL**3.2%**". */
const BASE = new RegExp(String.raw`(?:(?<![\p{L}\d.,])(?:[\d.,]+|[a-z_]+)|${BRACKETED_SUM}|${VARIABLE})$`, 'u');
const NUMBER = /^[-−+]?[(（]?[-−+]?(?:[A-Z]{0,3}\\?[$¥￥€£])?\d/;

const isAmount = ({ length, before }: Run) => (length === 1 ? AMOUNT : BASE).test(before);
const splitsNumber = ({ before, after }: Run) => /\d$/.test(before) && /^\d/.test(after);

/** Stands between two operands, without a blank. */
function isJoint(run: Run): boolean {
  const { length, before, after } = run;
  if (length === 1) {
    if (NUMBER.test(after)) return /[\p{L}\d%)）]$/u.test(before);
    return /^[A-Za-z]/.test(after) ? /[\w)）]$/.test(before) : /^[(（]/.test(after) && isAmount(run);
  }
  return /^[-−+]?[(（]?(?:\d|[A-Za-z](?![A-Za-z]))/.test(after) && (/\w$/.test(before) || isAmount(run));
}

const mayClose = ({ before }: Run) => /\S$/.test(before);
const onlyCloses = (run: Run) =>
  /[^\s，、；]$/.test(run.before) && !isJoint(run) && /^(?:[\s\p{P}]|$)/u.test(run.after);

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
  if (splitsNumber(run) && isAmount(run)) return false;
  if (!next || !mayClose(next)) return !isFormula && !isAmount(run) && !(run.length === 1 && /\w$/.test(run.before));
  const content = text.slice(run.at + run.length, next.at);
  const isWord = !/[\s+=;，、；：。]|,(?!\d)/.test(content);
  return isAmount(run) ? isWord && !isJoint(next) : isWord || !isJoint(next);
}
