import { isRecord, trimmedText } from '@/service/utils/unknownValues';

export interface SkillCardOption {
  optionId: string;
  title: string;
  prompt: string;
  sortOrder: number;
}

export interface SkillCard {
  cardId: string;
  title: string;
  icon: { type: string; value: string } | null;
  sortOrder: number;
  options: SkillCardOption[];
}

const FALLBACK_LANGUAGES = ['en', 'zh-cn', 'zh-tw'];

/** Texts come plain or as one text for each language. */
export function normalizeSkillCardText(value: unknown, language: string): string | undefined {
  if (!isRecord(value)) return trimmedText(value) || undefined;
  const preferred = [language, language.replace(/_/g, '-').toLowerCase(), ...FALLBACK_LANGUAGES];
  return [...preferred.map((key) => value[key]), ...Object.values(value)].map(trimmedText).find(Boolean);
}

function cardList(data: unknown): unknown[] {
  if (Array.isArray(data)) return data;
  if (!isRecord(data)) return [];
  const lists = [data.cards, data.data, isRecord(data.data) ? data.data.cards : undefined];
  return lists.find((list) => Array.isArray(list)) ?? [];
}

const sortOrderOf = ({ sortOrder }: Record<string, unknown>) =>
  typeof sortOrder === 'number' && Number.isFinite(sortOrder) ? sortOrder : 0;

const bySortOrder = (a: { sortOrder: number }, b: { sortOrder: number }) => a.sortOrder - b.sortOrder;

function readIcon(icon: unknown): SkillCard['icon'] {
  if (!isRecord(icon) || typeof icon.type !== 'string') return null;
  const value = trimmedText(icon.value);
  return value ? { type: icon.type, value } : null;
}

function readOptions(options: unknown, language: string): SkillCardOption[] {
  if (!Array.isArray(options)) return [];
  return options
    .filter(isRecord)
    .flatMap((option) => {
      const title = normalizeSkillCardText(option.title, language);
      if (typeof option.optionId !== 'string' || !title) return [];
      const prompt = normalizeSkillCardText(option.prompt, language) ?? title;
      return { optionId: option.optionId, title, prompt, sortOrder: sortOrderOf(option) };
    })
    .sort(bySortOrder);
}

/** Reads the skill cards out of a reply's data; a card without an id or a title is left out. */
export function readSkillCards(data: unknown, language: string): SkillCard[] {
  return cardList(data)
    .filter(isRecord)
    .flatMap((card) => {
      const title = normalizeSkillCardText(card.title, language);
      if (typeof card.cardId !== 'string' || !title) return [];
      return {
        cardId: card.cardId,
        title,
        icon: readIcon(card.icon),
        sortOrder: sortOrderOf(card),
        options: readOptions(card.options, language),
      };
    })
    .sort(bySortOrder);
}
