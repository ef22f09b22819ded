import type { Rule } from '../../rules';
import { cardAnswer } from '../cards/cardAnswers';
import type { Block, Part } from './chatData';
import { END_MARK, framed, type Step, type StreamEvent } from './liveAnswers';
import { source } from './sourcePages';
import { LONG_READ } from './startChats';

const ORDINARY = `## The short answer

**Stocks are slightly higher today**, and nothing in the news changes the bigger picture.

- Chip makers lead after strong orders
- Energy lags because oil fell
- Bonds are almost unchanged

| Index | Today | This year |
|---|---:|---:|
| S&P 500 | +0.4% | +9.8% |
| Nasdaq | +0.7% | +13.1% |

Ask me about a company or a fund, and I will look closer.`;

/** From this length on the app leaves a reply and asks for the rest at the resume address. */
const LONGEST_REPLY = 2_097_152;

type Steps = Iterable<Step>;

function inPieces(text: string, count: number): string[] {
  const length = Math.ceil(text.length / count);
  return Array.from({ length: count }, (_, index) => text.slice(index * length, (index + 1) * length));
}

function halves<T>(all: T[]): [T[], T[]] {
  const middle = Math.ceil(all.length / 2);
  return [all.slice(0, middle), all.slice(middle)];
}

const ordinaryPieces = inPieces(ORDINARY, 10);
const [firstHalf, secondHalf] = halves(ordinaryPieces);

function* thinking({ blockId }: Block): Steps {
  const note: Part = { type: 'thinking', text: "Checking today's prices and the latest news" };
  yield { event: { blockId, parts: [note] } };
  yield { waitMs: 100 };
  const startTime = Date.now();
  const tool = { type: 'tool', toolCallId: 't1', toolName: 'web_search', title: 'Search', startTime } as const;
  yield { event: { blockId, parts: [note, { ...tool, status: 'running' }] } };
  yield { waitMs: 200 };
  const sources = [source('markets')];
  yield { event: { blockId, parts: [note, { ...tool, status: 'done', endTime: Date.now(), detail: { sources } }] } };
}

function* writing(block: Block, pieces: string[], gapMs = 50): Steps {
  const { blockId } = block;
  for (const deltaMessage of pieces) {
    yield { waitMs: gapMs };
    const start = block.answerStartTime ? {} : { answerStartTime: Date.now() };
    yield { event: { blockId, ...start, deltaMessage } };
  }
}

function finalEvent({ blockId, answerStartTime }: Block, message: string): StreamEvent {
  const now = Date.now();
  return { blockId, status: 'final', message, answerEndTime: now, processEndTime: answerStartTime, updateTime: now };
}

function* finished(block: Block, message: string): Steps {
  yield { event: finalEvent(block, message) };
  yield { raw: END_MARK };
}

/** Leaves the text that was sent before time to arrive. */
const CUT: Step[] = [{ waitMs: 100 }, { cut: true }];

function* ordinary(block: Block): Steps {
  yield* thinking(block);
  yield* writing(block, ordinaryPieces);
  yield* finished(block, ORDINARY);
}

/** Questions whose text chooses how the answer goes. */
const BY_QUESTION: Record<string, (block: Block) => Steps> = {
  *slow(block) {
    yield* writing(block, inPieces(LONG_READ, 40), 500);
    yield* finished(block, LONG_READ);
  },
  *drop(block) {
    yield* writing(block, firstHalf);
    yield* CUT;
    yield* finished(block, ORDINARY);
  },
  *gone(block) {
    yield* writing(block, firstHalf);
    const error = 'The reply was interrupted';
    yield { event: { blockId: block.blockId, errorCode: 'PRO_STREAM_GONE', error } };
    yield { raw: END_MARK };
  },
  *aborted(block) {
    yield* writing(block, firstHalf);
    yield { event: { blockId: block.blockId, status: 'aborted' } };
    yield { raw: END_MARK };
  },
  *traceback({ blockId }) {
    yield { event: { blockId, error: 'traceback: the model did not answer' } };
    yield { raw: END_MARK };
  },
  *long(block) {
    yield* writing(block, firstHalf);
    // Comments, so that the answer itself stays short.
    yield { raw: `: ${'.'.repeat(1020)}\n\n`.repeat(Math.ceil(LONGEST_REPLY / 1024)) };
    yield* writing(block, secondHalf, 300);
    yield* finished(block, ORDINARY);
  },
  *'open end'(block) {
    yield* writing(block, ordinaryPieces);
    const event = finalEvent(block, ORDINARY);
    yield { event, raw: framed(event).trimEnd() };
  },
};

function* chosenPieces(block: Block, { pieces = [], gapMs, drop }: Partial<Rule>): Steps {
  const [before, after] = halves(pieces);
  yield* writing(block, before, gapMs);
  if (drop) yield* CUT;
  yield* writing(block, after, gapMs);
  yield* finished(block, pieces.join(''));
}

/** The events of a rule. "{chatId}" and "{blockId}" in them stand for the ids that this answer got. */
export function* chosenEvents({ chatId, blockId }: Block, { events = [], gapMs, drop }: Rule): Steps {
  for (const event of events) {
    yield { waitMs: gapMs };
    const text = JSON.stringify(event).replaceAll('{chatId}', chatId).replaceAll('{blockId}', blockId);
    if (event === '[DONE]') yield { raw: END_MARK };
    else if (typeof event === 'string') yield { raw: JSON.parse(text) as string };
    else yield { event: JSON.parse(text) as StreamEvent };
  }
  if (drop) yield* CUT;
}

/** How the answer to this question goes. */
export function* answerSteps(question: string, block: Block, rule?: Rule): Steps {
  if (rule?.events) return yield* chosenEvents(block, rule);
  const { chatId, blockId, role, status, createTime } = block;
  yield { event: { chatId, blockId, role, status, createTime, processStartTime: createTime } };
  if (rule?.pieces) return yield* chosenPieces(block, rule);
  const withCards = cardAnswer(question);
  if (withCards) return yield* chosenPieces(block, { pieces: inPieces(withCards, 10), gapMs: 50 });
  const chosen = Object.hasOwn(BY_QUESTION, question) ? BY_QUESTION[question] : undefined;
  yield* (chosen ?? ordinary)(block);
}

/** The reply to a question that came while the chat's last answer was still under way. */
export const BUSY: Step[] = [{ event: { errorCode: 'PRO_BUSY' } }, { raw: END_MARK }];
