import type { BotMessageBlock } from '@/chat/engine/blocks';

const QUESTION_FRAME = 36;
const ANSWER_FRAME = 72;
const LINE_HEIGHT = 26;
const LINE_LENGTH = 36;

/** A message keeps its creation time when the service gives it another id. */
export const rowKey = ({ role, createTime, blockId }: BotMessageBlock, index: number) =>
  typeof createTime === 'number' && createTime > 0 ? `${role}:${createTime}` : blockId || `m-${index}`;

/** Near enough for a row that has never been drawn. */
const guessHeight = ({ role, message }: BotMessageBlock) =>
  (role === 'user' ? QUESTION_FRAME : ANSWER_FRAME) + Math.ceil((message?.length ?? 0) / LINE_LENGTH) * LINE_HEIGHT;

/** What the scroll controller asks about the rows. */
export interface ConversationRows {
  /** Whether the row is drawn and has its true height; -1 is the last one. */
  isLaidOut: (index: number) => boolean;
  /** The height of a row, or a guess, and where the first row begins: what lies above is covered. */
  measured: (index: number) => { height: number; listTop: number };
  /** When a row last moved those below it, by being drawn or by changing its height. */
  movedAt: () => number;
}

/** Where every row stands, measured or guessed, so that the list can go to one without drawing all before it. */
export function createRowLayout() {
  const heights = new Map<string, number>();
  const drawn = new Set<string>();
  let rows: ArrayLike<BotMessageBlock> = [];
  let headerHeight = 0;
  let listTop = 0;
  let movedAt = 0;
  /** The top of each row, as far down as nothing has changed. */
  const tops = [0];
  const forgetBelow = (index: number) => void (tops.length = Math.min(tops.length, index + 1));

  function setRows(next: ArrayLike<BotMessageBlock>, top: number) {
    listTop = top;
    if (next === rows) return;
    let same = 0;
    while (same < next.length && next[same] === rows[same]) same += 1;
    forgetBelow(same);
    rows = next;
  }

  const heightAt = (index: number) => {
    const row = rows[index];
    return row ? (heights.get(rowKey(row, index)) ?? guessHeight(row)) : 0;
  };

  return {
    setRows,
    measureHeader: (height: number) => void (headerHeight = height),
    measure: (key: string, index: number, height: number) => {
      // In a browser, the rows of a covered screen have no height.
      if (height <= 0 || (drawn.has(key) && heights.get(key) === height)) return;
      if (!drawn.has(key) || index < rows.length - 1) movedAt = performance.now();
      drawn.add(key);
      heights.set(key, height);
      forgetBelow(index);
    },
    undraw: (key: string) => void drawn.delete(key),
    locate: (messages: ArrayLike<BotMessageBlock>, index: number, top: number) => {
      setRows(messages, top);
      for (let at = tops.length - 1; at <= index; at += 1) tops.push(tops[at]! + heightAt(at));
      return { index, offset: top + headerHeight + tops[index]!, length: tops[index + 1]! - tops[index]! };
    },
    isLaidOut: (index: number) => {
      const at = index < 0 ? rows.length + index : index;
      const row = rows[at];
      return !row || drawn.has(rowKey(row, at));
    },
    measured: (index: number) => ({ height: heightAt(index), listTop }),
    movedAt: () => movedAt,
  };
}

export type RowLayout = ReturnType<typeof createRowLayout>;
