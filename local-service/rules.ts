/** What a test wants as the next answer; see `POST /_local/next`. */
export interface Rule {
  /** Method and path without query; "*" stands for any rest. "*" alone means every signed call. */
  match: string;
  /** How many calls it answers; 0 holds until the reset. */
  times: number;
  delayMs: number;
  status?: number;
  body?: unknown;
  /** Cuts the connection: at once, with `pieces` in the middle of the answer, with `events` after them. */
  drop?: boolean;
  /** The call is carried out first, and only its reply is delayed, cut or replaced. Of an answer nothing arrives. */
  takesEffect?: boolean;
  /** The texts that make up an answer. */
  pieces?: string[];
  /**
   * What a stream or a socket sends in place of its ordinary events. In a stream "{chatId}" and "{blockId}" stand
   * for the answer's ids, and a text other than "[DONE]" is written without a frame.
   * In a socket {"await": "end"} waits until the app has sent a message of that type.
   */
  events?: unknown[];
  gapMs?: number;
  /** Code with which a socket is closed. */
  close?: number;
}

export interface RuleTarget {
  /** Such as "GET /bot/api/chats". */
  name: string;
  signed: boolean;
  /** Only questions can be answered in pieces. */
  question?: boolean;
}

const FIELDS = [
  'match',
  'times',
  'delayMs',
  'status',
  'body',
  'drop',
  'takesEffect',
  'pieces',
  'events',
  'gapMs',
  'close',
];

export function readRule(value: unknown): Rule {
  const rule = value as Partial<Rule> | null;
  if (typeof rule?.match !== 'string') throw new Error('a rule needs "match", such as "GET /bot/api/chats"');
  const unknown = Object.keys(rule).filter((field) => !FIELDS.includes(field));
  if (unknown.length) throw new Error(`a rule has no field ${unknown.join(', ')}; there is ${FIELDS.join(', ')}`);
  return { times: 1, delayMs: 0, ...rule, match: rule.match };
}

function matches({ match, pieces }: Rule, { name, signed, question }: RuleTarget) {
  if (pieces && !question) return false;
  if (match === '*') return signed;
  const pattern = match.split('*').map((text) => text.replace(/[.+?^${}()|[\]\\]/g, '\\$&'));
  return new RegExp(`^${pattern.join('.*')}$`).test(name);
}

export function createRuleQueue() {
  let rules: Rule[] = [];
  const find = (target: RuleTarget) =>
    // A rule without end gives way to those that are used up, and to a later one without end.
    rules.find((rule) => rule.times > 0 && matches(rule, target)) ??
    rules.findLast((rule) => rule.times === 0 && matches(rule, target));

  return {
    add: (rule: Rule) => void rules.push(rule),
    has: (target: RuleTarget) => find(target) !== undefined,
    /** The rule for this call, which then has one use less. */
    take(target: RuleTarget): Rule | undefined {
      const rule = find(target);
      if (rule?.times === 1) rules = rules.filter((other) => other !== rule);
      else if (rule && rule.times > 1) rule.times -= 1;
      return rule;
    },
    clear: () => void (rules = []),
  };
}

export type RuleQueue = ReturnType<typeof createRuleQueue>;
