import { fencedBlocks } from './blockStructure';

const AMOUNT = String.raw`(?:[A-Z]{0,3}[$¥￥€£])?\d`;
/** Lines that each begin with a plus or minus, and the result that may follow them. */
const RUN = /(?:^[+-][ \t]+\S.*(?:\n|$)(?:[ \t]+\S.*(?:\n|$))*)+(?:=[ \t]*[^\s=>])?/gm;
/** "+ $5,000 salary" may be the first line of a sum that is still arriving. */
const BEGINS_SUM = new RegExp(String.raw`^\+[ \t]+${AMOUNT}`);
const HAS_OWN_SIGN = /^[+-][ \t]+\\?[-−+]/m;
/** "2. + $1.99 fee" */
const IN_ITEM = new RegExp(String.raw`(?<=^[ \t]*(?:[-+*]|\d{1,9}[.)])[ \t]{1,3})[+-](?=[ \t]+${AMOUNT})`, 'gm');
const HINT = /^(?:\+[ \t]|=)|[.)*+-][ \t]+[+-][ \t]/m;

function withSigns(text: string): string {
  return text
    .replace(IN_ITEM, (sign) => (sign === '+' ? '\\+' : '−'))
    .replace(RUN, (lines) => {
      const isSum = /^=/m.test(lines) || (/^\+/m.test(lines) && (/^-/m.test(lines) || BEGINS_SUM.test(lines)));
      if (!isSum || HAS_OWN_SIGN.test(lines)) return lines;
      return lines.replace(/^[+-](?=[ \t])/gm, (sign) => (sign === '+' ? '- \\+' : '- −'));
    });
}

/** In a sum, and among pros and cons, plus and minus are no bullets: both keep their sign. */
export function keepSigns(text: string): string {
  if (!HINT.test(text)) return text;
  let result = '';
  let copied = 0;
  for (const [start, end] of fencedBlocks(text).blocks) {
    result += withSigns(text.slice(copied, start)) + text.slice(start, end);
    copied = end;
  }
  return result + withSigns(text.slice(copied));
}
