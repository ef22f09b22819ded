/** These stand in a formula until all of it is converted: where a fraction begins and ends, and on both sides of words. */
const [START, END, WORDS] = ['\x01', '\x02', '\x03'];
const MARKS = /[\x01-\x03]/g;

export const asFraction = (text: string) => START + text + END;
export const asWords = (text: string) => WORDS + text + WORDS;
export const withoutMarks = (text: string) => text.replace(MARKS, '');

const FACTOR = String.raw`A-Za-z0-9Α-ω²³¹⁰-₟%!√∑∏∞^`;
/** Ends with a factor, a function or a division, which would take the numerator alone. */
const TAKES_NUMERATOR = new RegExp(String.raw`[${FACTOR})\]\x02]\s*$|[÷/^][\s\x03]*[-−+]?\s*$|[A-Za-z0-9)%]\x03$`);
/** Begins with what the denominator alone would take along. */
const TAKES_DENOMINATOR = new RegExp(String.raw`^\s*(?:[${FACTOR}([\x01]|\x03[A-Za-z0-9%])`);
/** Factors side by side. "dx" and names of more letters are one value. */
const SEVERAL_FACTORS =
  /\d[A-Za-zΑ-ω√∞]|[²³¹⁰-₟][A-Za-zΑ-ω\d]|[α-ω][A-Za-zΑ-ω√]|[A-Za-z][α-ω√]|_\w(?:[A-Z]|\w_)|^[a-ce-z][A-Za-z](?![A-Za-z])/;
/** "1/2 lot", "1/10th", "12 1/2%": what is counted does not belong to the denominator. */
const COUNTS = /^\x01(?:\d+\/\d+\x02(?:\s+\x03[a-z]|\x03*(?:th|rd)\b)|\d+ \d+\/\d+\x02\x03*%)/;
const WHOLE_NUMBER = /(?<![\w.,)])(\d+)(?:\s|\\,)*$/;
/** As much of the text around a fraction as the patterns look at. */
const REACH = 24;

/** Whether a denominator would lose all but its first factor. */
export const hasSeveralFactors = (text: string) => SEVERAL_FACTORS.test(text.replace(/\x03[^\x03]*\x03/g, 'W'));

function isProperFraction(text: string): boolean {
  const [, top, bottom] = /^\x01(\d+)\/(\d+)\x02$/.exec(text) ?? [];
  return Number(top) < Number(bottom);
}

/** "2\frac{1}{2}" is one number: gives what stands before it, and the number. */
export function splitMixedNumber(before: string, fraction: string): [rest: string, number: string] | undefined {
  const whole = WHOLE_NUMBER.exec(before);
  if (!whole || !isProperFraction(fraction)) return undefined;
  return [before.slice(0, whole.index), asFraction(`${whole[1]} ${withoutMarks(fraction)}`)];
}

/** Sets those fractions in brackets that would read as another number between their neighbours. */
export function bracketFractions(formula: string, [before, after]: readonly [string, string] = ['', '']): string {
  const text = before + WORDS + formula + WORDS + after;
  const shown = new Map<number, string>();
  const open: number[] = [];
  for (const { 0: mark, index } of text.matchAll(/[\x01\x02]/g)) {
    const start = mark === START ? void open.push(index) : open.pop();
    if (start === undefined) continue;
    const ahead = text.slice(Math.max(0, start - REACH), start);
    const isMixed = /\d\x03$/.test(ahead) && isProperFraction(text.slice(start, index + 1));
    if (isMixed) continue;
    const behind = text.slice(index + 1, index + 1 + REACH);
    const takesMore = TAKES_DENOMINATOR.test(behind) && !COUNTS.test(text.slice(start, index + 1) + behind);
    const isTaken = TAKES_NUMERATOR.test(ahead) || takesMore;
    if (isTaken) shown.set(start, '(').set(index, ')');
  }
  const result = text.replace(MARKS, (_mark, at: number) => shown.get(at) ?? '');
  return result.slice(before.length, result.length - after.length);
}
