import { fencedBlocks } from './blockStructure';

/** Lines that each begin with a plus or minus, and the result that may follow them. */
const RUN = /(?:^[+-][ \t]+\S.*(?:\n|$)(?:[ \t]+\S.*(?:\n|$))*)+(?:=[ \t]*[^\s=>])?/gm;
const HINT = /^(?:\+[ \t]|=)/m;
/** "+ $5,000 salary" may be the first line of a sum that is still arriving. */
const BEGINS_SUM = /^\+[ \t]+[A-Z]{0,3}[$¥￥€£]?\d/;
const HAS_OWN_SIGN = /^[+-][ \t]+\\?[-−+]/m;

/** In a sum, and among pros and cons, plus and minus are no bullets: both keep their sign. */
export function keepSigns(text: string): string {
  if (!HINT.test(text)) return text;
  let code: ReturnType<typeof fencedBlocks>['blocks'] | undefined;
  return text.replace(RUN, (lines, at: number) => {
    const isSum = /^=/m.test(lines) || (/^\+/m.test(lines) && (/^-/m.test(lines) || BEGINS_SUM.test(lines)));
    if (!isSum || HAS_OWN_SIGN.test(lines)) return lines;
    code ??= fencedBlocks(text).blocks;
    if (code.some(([start, end]) => start <= at && at < end)) return lines;
    return lines.replace(/^[+-](?=[ \t])/gm, (sign) => (sign === '+' ? '- \\+' : '- −'));
  });
}
