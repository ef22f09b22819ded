import { en } from '@/i18n/resources/en';
import { clamp } from '@/service/utils/clamp';

import { isVoiceInputLocked, type VoicePhase } from './voice/voiceText';

export const PROMPT_INPUT_LINE_HEIGHT = 22.7;
export const PROMPT_INPUT_FONT_SIZE = 16;
/** Top and bottom together. */
export const PROMPT_INPUT_VERTICAL_PADDING = 8;
export const PROMPT_INPUT_DEFAULT_ROWS = 1;
export const PROMPT_INPUT_DEFAULT_MAX_ROWS = 10;

/** Heights are sums of fractions: an exact number of rows must not count as one more. */
const ROUNDING_SLACK = 0.001;
/** Fields report their height in whole pixels. */
const REPORTED_HEIGHT_SLACK = 1;

const wholeRows = (rows: number) => Math.max(1, Math.floor(rows));
const rowsInHeight = (height: number) =>
  Math.ceil((height - PROMPT_INPUT_VERTICAL_PADDING) / PROMPT_INPUT_LINE_HEIGHT - ROUNDING_SLACK);

export const promptInputHeightForRows = (rows: number) =>
  PROMPT_INPUT_LINE_HEIGHT * wholeRows(rows) + PROMPT_INPUT_VERTICAL_PADDING;

export function promptInputRowLimits(rows: number, maxRows: number) {
  const least = wholeRows(rows);
  return { least, most: Math.max(least, Math.floor(maxRows)) };
}

/** How many rows a field of this height shows; one at least. */
export const rowsThatFit = (height: number) =>
  wholeRows((height - PROMPT_INPUT_VERTICAL_PADDING) / PROMPT_INPUT_LINE_HEIGHT);

export function clampPromptInputHeight(
  height: number,
  rows = PROMPT_INPUT_DEFAULT_ROWS,
  maxRows = PROMPT_INPUT_DEFAULT_MAX_ROWS,
) {
  const { least, most } = promptInputRowLimits(rows, maxRows);
  return promptInputHeightForRows(clamp(rowsInHeight(height), least, most));
}

/** Whether the text, as the field reports its height, fills all rows that the field may have. */
export const fillsAllRows = (reportedHeight: number, mostRows: number) =>
  rowsInHeight(reportedHeight - REPORTED_HEIGHT_SLACK) >= mostRows;

export interface TypewriterPlaceholder {
  promptKey?: string;
  /** What is typed into the empty field. */
  displayText: string;
  /** What the person takes over; the shown text when absent. */
  prompt?: string;
}
export type TypewriterItem = Required<TypewriterPlaceholder>;

export const PROMPT_INPUT_PLACEHOLDERS: readonly TypewriterItem[] = Object.values(en.chat.heroInputPlaceholders).map(
  (text) => ({ promptKey: '', displayText: text, prompt: text }),
);

export function normalizeTypewriterPlaceholders(
  placeholders: readonly TypewriterPlaceholder[] = [],
): readonly TypewriterItem[] {
  const items = placeholders
    .map(({ promptKey, displayText, prompt }) => ({
      promptKey: promptKey ?? '',
      displayText: displayText?.trim() ?? '',
      prompt: prompt?.trim() || displayText?.trim() || '',
    }))
    .filter(({ displayText }) => displayText);
  return items.length ? items : PROMPT_INPUT_PLACEHOLDERS;
}

interface PromptSituation {
  value: string;
  voicePhase: VoicePhase;
  isStreaming: boolean;
  onCancel?: () => void;
  disableSendOnly: boolean;
  blockSend: boolean;
  isHero: boolean;
  focused: boolean;
  /** The prompt that the typewriter showed in full last. */
  offered?: TypewriterItem;
}

/** What the controls of the composer do. A running answer can always be stopped, whatever the field holds. */
export function promptControls(situation: PromptSituation) {
  const { value, voicePhase, isStreaming, onCancel, disableSendOnly, blockSend, isHero, focused, offered } = situation;
  const hasText = Boolean(value.trim());
  const voiceActive = voicePhase !== 'idle';
  const mayAsk = !disableSendOnly && !blockSend;
  const typewriterActive = isHero && !focused && !hasText && !voiceActive;
  const sendReady = hasText && mayAsk;
  const canSeed = typewriterActive && mayAsk && Boolean(offered?.prompt);
  const showStop = isStreaming && Boolean(onCancel);
  return {
    hasText,
    voiceActive,
    typewriterActive,
    locked: isVoiceInputLocked(voicePhase),
    action: showStop ? 'stop' : sendReady ? 'send' : canSeed ? 'seed' : 'none',
  } as const;
}

export type PromptAction = ReturnType<typeof promptControls>['action'];

const BAR_WIDTH = 2.5;
const BAR_GAP = 2.5;
const STATIC_BAR_HEIGHT = 5;

export const waveBarsForWidth = (width: number) =>
  width <= 0 ? 0 : Math.max(1, Math.floor((width + BAR_GAP) / (BAR_WIDTH + BAR_GAP)));

/** Spreads the heights over another number of bars. */
export function resampleBarHeights(source: readonly number[], count: number): readonly number[] {
  if (count <= 0) return [];
  const last = source.length - 1;
  if (last < 0) return Array.from({ length: count }, () => STATIC_BAR_HEIGHT);
  if (source.length === count) return source;
  if (count === 1) return [source[last]!];
  return Array.from({ length: count }, (_, bar) => {
    const position = (bar / (count - 1)) * last;
    const before = Math.floor(position);
    const share = position - before;
    return source[before]! * (1 - share) + source[Math.min(last, before + 1)]! * share;
  });
}
