import { type BotMessageBlock, isBlank, replaceLast, resolveAssistantMessageText } from '../blocks';
import { initialTypewriterState, planTypewriterStep, type TypewriterTuning } from './typewriter';

export interface RevealPacing {
  renderIntervalMs: number;
  tuning?: TypewriterTuning;
}

interface Conversation {
  /** With the whole text, also what is not revealed yet. */
  messages: () => BotMessageBlock[];
  isSending: () => boolean;
  onReveal: () => void;
}

/** How much of the text still stands at the start of the new one, up to a limit. Splits no character. */
function unchangedLength(before: string, after: string, limit: number): number {
  if (after.startsWith(before)) return Math.min(limit, before.length);
  const end = Math.min(limit, before.length, after.length);
  let length = 0;
  while (length < end && before.charCodeAt(length) === after.charCodeAt(length)) length += 1;
  const endsInsideCharacter = length > 0 && after.codePointAt(length - 1)! > 0xffff;
  return endsInsideCharacter ? length - 1 : length;
}

/** An answer as far as it is revealed. While that is blank, screens would show its text parts instead. */
function cutAnswer(answer: BotMessageBlock, revealed: string): BotMessageBlock {
  if (!isBlank(revealed) || !answer.parts) return { ...answer, message: revealed };
  const parts = answer.parts.map((part) => (part.type === 'text' ? { ...part, text: '' } : part));
  return { ...answer, message: revealed, parts };
}

/** Shows the last answer of a conversation at an even pace, however its text arrives. Without pacing, at once. */
export class PacedReveal {
  private timer?: ReturnType<typeof setTimeout>;
  /** Undefined while all text shows. */
  private length?: number;
  private typewriter = initialTypewriterState;
  private lastStepAt = 0;
  private tail: { block?: BotMessageBlock; text: string } = { text: '' };
  private shown?: { messages: BotMessageBlock[]; length?: number; view: BotMessageBlock[] };

  constructor(
    private readonly conversation: Conversation,
    private readonly pacing?: RevealPacing,
  ) {}

  private textOfLast(messages: BotMessageBlock[]): string {
    const last = messages.at(-1);
    if (last !== this.tail.block) {
      this.tail = { block: last, text: last?.role === 'assistant' ? resolveAssistantMessageText(last) : '' };
    }
    return this.tail.text;
  }

  isRevealing(): boolean {
    return this.length !== undefined && this.length < this.textOfLast(this.conversation.messages()).length;
  }

  /** The messages as far as they are revealed: the same list while nothing changes. */
  view(): BotMessageBlock[] {
    const messages = this.conversation.messages();
    const length = this.isRevealing() ? this.length : undefined;
    if (this.shown?.messages !== messages || this.shown.length !== length) {
      const last = messages.at(-1);
      const view =
        last && length !== undefined
          ? replaceLast(messages, cutAnswer(last, this.textOfLast(messages).slice(0, length)))
          : messages;
      this.shown = { messages, length, view };
    }
    return this.shown.view;
  }

  /** The last answer is about to change: what it gains waits for its turn. */
  follow(next: BotMessageBlock[]) {
    if (!this.pacing) return;
    const before = this.textOfLast(this.conversation.messages());
    const after = this.textOfLast(next);
    this.length =
      this.length === undefined ? Math.min(before.length, after.length) : unchangedLength(before, after, this.length);
    if (this.length < after.length) this.schedule(this.pacing);
  }

  private schedule(pacing: RevealPacing) {
    this.timer ??= setTimeout(() => this.revealMore(pacing), pacing.renderIntervalMs);
  }

  private revealMore(pacing: RevealPacing) {
    this.timer = undefined;
    if (this.length === undefined) return;
    const fullText = this.textOfLast(this.conversation.messages());
    const revealedLength = Math.min(this.length, fullText.length);
    if (revealedLength === fullText.length) return this.endRun();

    // Nobody can set this clock, and so none makes an answer stand still.
    const now = performance.now();
    const elapsedMs = this.lastStepAt > 0 ? now - this.lastStepAt : pacing.renderIntervalMs;
    this.lastStepAt = now;
    const step = planTypewriterStep({
      fullText,
      revealedLength,
      elapsedMs,
      streamEnded: !this.conversation.isSending(),
      state: this.typewriter,
      tuning: pacing.tuning,
    });
    this.typewriter = step.state;
    if (step.revealedLength > revealedLength) {
      this.length = step.revealedLength;
      this.conversation.onReveal();
    }
    if (step.done) this.endRun();
    else this.schedule(pacing);
  }

  /** The rate stays, for the next run. */
  private endRun() {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.lastStepAt = 0;
  }

  stop() {
    this.endRun();
    this.typewriter = initialTypewriterState;
  }

  showAll() {
    this.stop();
    this.length = undefined;
  }
}
