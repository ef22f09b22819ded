/*
 * Picks the waitlist's texts for a locale. Any locale string is first narrowed to one of five by
 * `resolveVeltaProCopyLocale`, and the other helpers build on that result, so text and spacing
 * agree on the language.
 */
import { CARD_TEXTS, type CardTexts } from './cardTexts';
import { FORM_TEXTS, type FormTexts } from './formTexts';

export type VeltaProCopy = CardTexts & FormTexts;
type VeltaProCopyLocale = 'en' | 'zh-Hans' | 'zh-Hant' | 'es' | 'ko';

/** The waitlist brings its own texts. In Spanish and Korean the form stays English. */
const COPY: Record<VeltaProCopyLocale, VeltaProCopy> = {
  en: { ...CARD_TEXTS.en, ...FORM_TEXTS.en },
  'zh-Hans': { ...CARD_TEXTS.zhHans, ...FORM_TEXTS.zhHans },
  'zh-Hant': { ...CARD_TEXTS.zhHant, ...FORM_TEXTS.zhHant },
  es: { ...CARD_TEXTS.es, ...FORM_TEXTS.en },
  ko: { ...CARD_TEXTS.ko, ...FORM_TEXTS.en },
};

export function resolveVeltaProCopyLocale(locale?: string | null): VeltaProCopyLocale {
  // Case and outer blanks do not count, and null becomes an empty tag, which ends as English.
  const tag = locale?.trim().toLowerCase() ?? '';
  // Must come before the plain 'zh' test, which would take these tags too: 'zh-TW' is traditional,
  // 'zh-CN' falls through to simplified.
  if (tag.startsWith('zh-hant') || ['zh-tw', 'zh-hk', 'zh-mo'].includes(tag)) return 'zh-Hant';
  if (tag.startsWith('zh')) return 'zh-Hans';
  if (tag.startsWith('es')) return 'es';
  return tag.startsWith('ko') ? 'ko' : 'en';
}

/**
 * Gives the same object each time for the same language, as `COPY` is built once.
 */
export const getVeltaProCopy = (locale?: string | null) => COPY[resolveVeltaProCopyLocale(locale)];

export const isVeltaProZhCopy = (locale?: string | null) => resolveVeltaProCopyLocale(locale).startsWith('zh');

/** Chinese and Korean letters fill their line, and need more room around it. */
export const isTallScript = (locale?: string | null) =>
  isVeltaProZhCopy(locale) || resolveVeltaProCopyLocale(locale) === 'ko';

export const veltaProTitleSubtitleGapPx = (locale?: string | null) => (isTallScript(locale) ? 14 : 8);
