/** How the next question enters a chat. */
export type ChatEntrySource =
  | 'home_input'
  | 'topbar_new'
  | 'history_followup'
  | 'skillcard'
  | 'hotcard_ask'
  | 'daily_card_why'
  | 'daily_card_action'
  | 'daily_card_cta'
  | 'order_confirm';

/** A question that waits for its answer. Each conversation counts its turns from 1. */
export interface QueryTurn {
  turn_index: number;
  submitted_at: number;
}

const COUNTED_CONVERSATIONS = 50;

/** The last turn given out in each conversation, the conversation counted first at the front. */
const turnCounters = new Map<string, number>();
const openTurns = new Map<string, QueryTurn>();
let lastConversation: string | undefined;

/** Counts a question and opens its turn, which the answer completes. */
export function beginQueryTurn(conversationId: string, submittedAt = Date.now()): number {
  const turnIndex = (turnCounters.get(conversationId) ?? 0) + 1;
  turnCounters.set(conversationId, turnIndex);
  openTurns.set(conversationId, { turn_index: turnIndex, submitted_at: submittedAt });
  lastConversation = conversationId;
  if (turnCounters.size > COUNTED_CONVERSATIONS) {
    const [oldest] = turnCounters.keys();
    turnCounters.delete(oldest!);
    openTurns.delete(oldest!);
  }
  return turnIndex;
}

function moveEntry<T>(map: Map<string, T>, from: string, to: string) {
  const value = map.get(from);
  if (value === undefined) return;
  map.delete(from);
  map.delete(to);
  map.set(to, value);
}

/** A draft chat has got its id from the service. */
export function renameQueryTurnConversation(fromId: string, toId: string) {
  if (fromId === toId) return;
  moveEntry(turnCounters, fromId, toId);
  moveEntry(openTurns, fromId, toId);
  if (lastConversation === fromId) lastConversation = toId;
}

/** A conversation without an open turn stands for the one that was asked last. */
const openTurnKey = (conversationId: string) =>
  openTurns.has(conversationId) ? conversationId : (lastConversation ?? conversationId);

export function peekOpenQueryTurn(
  conversationId: string,
  now = Date.now(),
): { turn_index: number; elapsed_ms: number } | undefined {
  const turn = openTurns.get(openTurnKey(conversationId));
  return turn && { turn_index: turn.turn_index, elapsed_ms: Math.max(0, now - turn.submitted_at) };
}

export function completeQueryTurn(
  conversationId: string,
  now = Date.now(),
): { turn_index: number; latency_ms: number } | undefined {
  const turn = peekOpenQueryTurn(conversationId, now);
  openTurns.delete(openTurnKey(conversationId));
  return turn && { turn_index: turn.turn_index, latency_ms: turn.elapsed_ms };
}

export const currentQueryTurnIndex = (conversationId: string): number | undefined => turnCounters.get(conversationId);

/** Skill names come as ids and as titles: "Stock Pick", "stock-pick" and "stock_pick" are one skill. */
export const skillKey = (name: string) => name.trim().toLowerCase().replace(/\s+/g, '_').replace(/-/g, '_');

/** The name itself when it is known, else the first known name inside it. */
export const findSkill = <T extends string>(key: string, known: readonly T[]): T | undefined =>
  known.find((name) => name === key) ?? known.find((name) => key.includes(name));

export const SKILL_CTAS = {
  hot: 'btn_skill_hot_trades',
  stock_pick: 'btn_skill_stock_picker',
  portfolio_diagnosis: 'btn_skill_portfolio',
  earnings: 'btn_skill_earnings',
} as const;

type EntrySource = string | null | undefined;

const isSkillCard = (source: string) => /^skill_?card/.test(source);
const isHotCard = (source: string) => /^hot_?card/.test(source);

export function queryTypeFromEntrySource(source: EntrySource): string {
  if (!source) return 'free_text';
  if (isSkillCard(source)) return 'skill_card';
  if (isHotCard(source)) return 'hot_card';
  if (/^(daily_card|brief)/.test(source)) return 'brief_followup';
  return source === 'order_confirm' ? 'order_confirm' : 'free_text';
}

export function entryPointFromEntrySource(source: EntrySource, skillName?: string | null): string {
  if (!source) return 'btn_send';
  if (isSkillCard(source)) {
    const skill = findSkill(skillKey(skillName ?? ''), Object.keys(SKILL_CTAS) as (keyof typeof SKILL_CTAS)[]);
    return skill ? SKILL_CTAS[skill] : 'btn_skill_card';
  }
  if (isHotCard(source)) return 'btn_hot_ask_velta';
  if (source === 'daily_card_why') return 'btn_brief_ask_why';
  if (source === 'daily_card_action' || source === 'daily_card_cta') return 'btn_brief_action';
  return source === 'order_confirm' ? 'btn_order_confirm' : 'btn_send';
}
