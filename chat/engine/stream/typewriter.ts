import { clamp } from '@/service/utils/clamp';

/** Rates are weight units a second; a character costs its weight. */
export interface TypewriterTuning {
  minRate: number;
  maxRate: number;
  /** After the stream has ended. */
  finishMinRate: number;
  finishMaxRate: number;
  /** Time in which the waiting text should drain. */
  drainTargetMs: number;
  drainTargetFinishMs: number;
  /** How far the rate moves toward its target at each step. */
  smoothing: number;
  maxElapsedMs: number;
  maxCarryBudget: number;
  /** Finishes the word in which a step stopped. */
  wordBoundary?: boolean;
}

export const DEFAULT_TYPEWRITER_TUNING: TypewriterTuning = {
  minRate: 28,
  maxRate: 62,
  finishMinRate: 58,
  finishMaxRate: 170,
  drainTargetMs: 1200,
  drainTargetFinishMs: 700,
  smoothing: 0.25,
  maxElapsedMs: 240,
  maxCarryBudget: 1.5,
};

/** The app's pace: quicker than the default one, and even to the end. */
export const APP_TYPEWRITER_TUNING: TypewriterTuning = {
  ...DEFAULT_TYPEWRITER_TUNING,
  minRate: 45,
  maxRate: 90,
  finishMinRate: 80,
  finishMaxRate: 120,
  drainTargetFinishMs: 900,
  maxElapsedMs: 80,
  wordBoundary: true,
};

export interface TypewriterState {
  /** 0 while there is none yet. */
  rate: number;
  /** Below 0 after a word was finished. */
  budget: number;
}

export const initialTypewriterState: TypewriterState = { rate: 0, budget: 0 };

interface TypewriterStepInput {
  fullText: string;
  revealedLength: number;
  elapsedMs: number;
  streamEnded: boolean;
  state: TypewriterState;
  tuning?: TypewriterTuning;
}

interface TypewriterStep {
  revealedLength: number;
  state: TypewriterState;
  /** Everything is visible. */
  done: boolean;
}

const codesOf = (characters: string) => new Set(Array.from(characters, (character) => character.charCodeAt(0)));

const LINE_FEED = 0x0a;
const BLANKS = codesOf('\n \t\r');
const MARKDOWN_SYMBOLS = codesOf('*_`#>|[]()~-+');
const SENTENCE_ENDS = codesOf('。！？!?…');
const CLAUSE_MARKS = codesOf('，、；：,;:');
const APOSTROPHES = codesOf("'’");

const isAsciiAlphanumeric = (code: number) =>
  (code >= 0x30 && code <= 0x39) || (code >= 0x41 && code <= 0x5a) || (code >= 0x61 && code <= 0x7a);

const isWide = (code: number) =>
  (code >= 0x3040 && code <= 0x30ff) ||
  (code >= 0x3400 && code <= 0x4dbf) ||
  (code >= 0x4e00 && code <= 0x9fff) ||
  (code >= 0xf900 && code <= 0xfaff) ||
  (code >= 0xff00 && code <= 0xffef) ||
  code > 0xffff;

function weightOf(code: number): number {
  if (BLANKS.has(code)) return 0.25;
  if (MARKDOWN_SYMBOLS.has(code)) return 0.08;
  if (isWide(code)) return 1;
  return isAsciiAlphanumeric(code) ? 0.45 : 0.5;
}

function pauseAfter(code: number, next: number): number {
  if (code === LINE_FEED) return next === LINE_FEED ? 180 : 60;
  if (SENTENCE_ENDS.has(code)) return 130;
  return CLAUSE_MARKS.has(code) ? 60 : 0;
}

const isWordCharacter = (code: number) =>
  isAsciiAlphanumeric(code) || (code >= 0xc0 && code <= 0x24f && code !== 0xd7 && code !== 0xf7);

/** A contraction such as "don't" counts as one word. */
function isInsideWord(text: string, position: number): boolean {
  const before = text.charCodeAt(position - 1);
  const at = text.charCodeAt(position);
  if (isWordCharacter(before)) {
    return isWordCharacter(at) || (APOSTROPHES.has(at) && isWordCharacter(text.charCodeAt(position + 1)));
  }
  return APOSTROPHES.has(before) && isWordCharacter(at) && isWordCharacter(text.charCodeAt(position - 2));
}

/** Decides how much more of a streamed answer becomes visible. Positions count UTF-16 units and split no character. */
export function planTypewriterStep({
  fullText,
  revealedLength,
  elapsedMs,
  streamEnded,
  state,
  tuning = DEFAULT_TYPEWRITER_TUNING,
}: TypewriterStepInput): TypewriterStep {
  const end = fullText.length;
  const start = clamp(revealedLength, 0, end);
  if (start === end) return { revealedLength: end, state: { rate: state.rate, budget: 0 }, done: true };

  const targetRate = streamEnded
    ? clamp(((end - start) / tuning.drainTargetFinishMs) * 1000, tuning.finishMinRate, tuning.finishMaxRate)
    : clamp(((end - start) / tuning.drainTargetMs) * 1000, tuning.minRate, tuning.maxRate);
  const rate = state.rate === 0 ? targetRate : state.rate + tuning.smoothing * (targetRate - state.rate);
  let budget = state.budget + (rate * clamp(elapsedMs, 0, tuning.maxElapsedMs)) / 1000;

  let position = start;
  while (position < end) {
    const code = fullText.codePointAt(position)!;
    const weight = weightOf(code);
    if (budget < weight) break;
    position += code > 0xffff ? 2 : 1;
    budget -= weight;
    const pause = pauseAfter(code, fullText.charCodeAt(position));
    if (pause === 0) continue;
    budget -= (pause * rate) / 1000;
    if (budget < 0) {
      budget = 0;
      break;
    }
  }

  if (tuning.wordBoundary && position > start) {
    while (position < end && isInsideWord(fullText, position)) {
      budget -= weightOf(fullText.charCodeAt(position));
      position += 1;
    }
  }

  const done = position === end;
  return {
    revealedLength: position,
    state: { rate, budget: done ? 0 : Math.min(budget, tuning.maxCarryBudget) },
    done,
  };
}
