/*
 * Decides how an answer goes, as a lazy sequence of steps that playAnswer carries out one by one.
 * answerSteps picks the first that applies: a rule's events, a rule's pieces, a card answer, a
 * question with a course of its own, or the ordinary answer with thinking and a search. The
 * generators read the block between steps and count on the player having applied the previous
 * event to that same object. Most courses close with a final event, which carries the whole text,
 * and the end mark.
 */
import type { Say } from '../../language';
import type { Rule } from '../../rules';
import { type AnswerContext, cardAnswer } from '../cards/cardAnswers';
import type { Block, Part } from './chatData';
import { END_MARK, framed, type Step, type StreamEvent } from './liveAnswers';
import { ORDINARY_ANSWER } from './ordinaryAnswer';
import { source } from './sourcePages';
import { LONG_READ } from './startChats';

/** From this length on the app leaves a reply and asks for the rest at the resume address. */
const LONGEST_REPLY = 2_097_152;

type Steps = Iterable<Step>;

/**
 * Gives exactly as many pieces as asked for, and joined they are the text again. 95 characters
 * make nine pieces of 10 and one of 5; 3 characters make three pieces of 1 and seven empty ones.
 */
function inPieces(text: string, count = 10): string[] {
  const length = Math.ceil(text.length / count);
  return Array.from({ length: count }, (_, index) => text.slice(index * length, (index + 1) * length));
}

/**
 * The first half gets the odd one: three pieces are split into two and one, a single piece into
 * one and none.
 */
function halves<T>(all: T[]): [T[], T[]] {
  const middle = Math.ceil(all.length / 2);
  return [all.slice(0, middle), all.slice(middle)];
}

const firstHalf = (text: string) => halves(inPieces(text))[0];
const secondHalf = (text: string) => halves(inPieces(text))[1];

/**
 * Each event carries the full list of parts, because applyEvent replaces the old list. Leaving the
 * note out of a later event would take it away from the block.
 */
function* thinking({ blockId }: Block, say: Say): Steps {
  const text = say(
    "Checking today's prices and the latest news",
    '正在查看今日行情和最新消息',
    '正在查看今日行情和最新消息',
  );
  const note: Part = { type: 'thinking', text };
  yield { event: { blockId, parts: [note] } };
  yield { waitMs: 100 };
  const startTime = Date.now();
  const tool = {
    type: 'tool',
    toolCallId: 't1',
    toolName: 'web_search',
    title: say('Search', '搜索', '搜尋'),
    startTime,
  } as const;
  yield { event: { blockId, parts: [note, { ...tool, status: 'running' }] } };
  yield { waitMs: 200 };
  const sources = [source('markets')];
  yield { event: { blockId, parts: [note, { ...tool, status: 'done', endTime: Date.now(), detail: { sources } }] } };
}

function* writing(block: Block, pieces: string[], gapMs = 50): Steps {
  const { blockId } = block;
  for (const deltaMessage of pieces) {
    yield { waitMs: gapMs };
    // The player has stored the start time in the block by the time the second piece is due, so
    // only the first piece carries it.
    const start = block.answerStartTime ? {} : { answerStartTime: Date.now() };
    yield { event: { blockId, ...start, deltaMessage } };
  }
}

/**
 * The message here is the whole text and replaces what the pieces added up to. The answer's start
 * also counts as the end of the thinking, so this must be called after the writing.
 */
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

/** Questions whose text chooses how the answer goes; all but one get the ordinary text, or a part of it. */
const BY_QUESTION: Record<string, (block: Block, text: string) => Steps> = {
  *slow(block) {
    yield* writing(block, inPieces(LONG_READ, 40), 500);
    yield* finished(block, LONG_READ);
  },
  // Right after the cut the whole text goes into the block, so whoever connects again finds the
  // answer complete.
  *drop(block, text) {
    yield* writing(block, firstHalf(text));
    yield* CUT;
    yield* finished(block, text);
  },
  // The error makes the block final with half of its text. Its code stays in the block, while the
  // error text is only sent.
  *gone(block, text) {
    yield* writing(block, firstHalf(text));
    const error = 'The reply was interrupted';
    yield { event: { blockId: block.blockId, errorCode: 'PRO_STREAM_GONE', error } };
    yield { raw: END_MARK };
  },
  *aborted(block, text) {
    yield* writing(block, firstHalf(text));
    yield { event: { blockId: block.blockId, status: 'aborted' } };
    yield { raw: END_MARK };
  },
  *traceback({ blockId }) {
    yield { event: { blockId, error: 'traceback: the model did not answer' } };
    yield { raw: END_MARK };
  },
  // One comment has 2 + 1020 + 2 = 1024 characters, and 2048 of them reach the limit exactly. The
  // second half then comes slowly, five pieces at 300 ms, while the app changes over to the resume
  // address.
  *long(block, text) {
    yield* writing(block, firstHalf(text));
    // Comments, so that the answer itself stays short.
    yield { raw: `: ${'.'.repeat(1020)}\n\n`.repeat(Math.ceil(LONGEST_REPLY / 1024)) };
    yield* writing(block, secondHalf(text), 300);
    yield* finished(block, text);
  },
  // The block becomes final, but the stream stops without the blank line that closes an event and
  // without the end mark.
  *'open end'(block, text) {
    yield* writing(block, inPieces(text));
    const event = finalEvent(block, text);
    yield { event, raw: framed(event).trimEnd() };
  },
};

function* chosenPieces(block: Block, { pieces = [], gapMs, drop }: Partial<Rule>): Steps {
  // With drop, three pieces are sent as two, then the cut, then one. The last piece reaches only
  // those who have joined again.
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
    // The ids are put into the JSON text, so they are replaced at any depth of the event. Parsing
    // it again gives back a string or an object, whichever it was.
    const text = JSON.stringify(event).replaceAll('{chatId}', chatId).replaceAll('{blockId}', blockId);
    if (event === '[DONE]') yield { raw: END_MARK };
    else if (typeof event === 'string') yield { raw: JSON.parse(text) as string };
    else yield { event: JSON.parse(text) as StreamEvent };
  }
  if (drop) yield* CUT;
}

/** How the answer to this question goes. */
export function* answerSteps(question: string, block: Block, context: AnswerContext, rule?: Rule): Steps {
  // The events of a rule are the whole stream; not even the opening event below is sent before
  // them.
  if (rule?.events) return yield* chosenEvents(block, rule);
  const { chatId, blockId, role, status, createTime } = block;
  yield { event: { chatId, blockId, role, status, createTime, processStartTime: createTime } };
  if (rule?.pieces) return yield* chosenPieces(block, rule);
  const withCards = cardAnswer(question, context);
  if (withCards) return yield* chosenPieces(block, { pieces: inPieces(withCards), gapMs: 50 });
  const text = context.say(...ORDINARY_ANSWER);
  // A plain lookup would also find inherited names, so that the question "constructor" would yield
  // a function that is no course of an answer.
  const chosen = Object.hasOwn(BY_QUESTION, question) ? BY_QUESTION[question] : undefined;
  if (chosen) return yield* chosen(block, text);
  yield* thinking(block, context.say);
  yield* writing(block, inPieces(text));
  yield* finished(block, text);
}

/** The reply to a question that came while the chat's last answer was still under way. */
export const BUSY: Step[] = [{ event: { errorCode: 'PRO_BUSY' } }, { raw: END_MARK }];
