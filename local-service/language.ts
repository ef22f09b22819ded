import type { IncomingHttpHeaders } from 'node:http';

export interface Texts {
  en: string;
  zh: string;
  /** For headlines: their traditional face lacks the simplified characters. */
  zhHant?: string;
}

/** Service texts follow the caller's language; most have one Chinese text for both scripts. */
export function textFor({ language }: IncomingHttpHeaders, { en, zh, zhHant = zh }: Texts) {
  if (language === 'zh-tw') return zhHant;
  return String(language).startsWith('zh') ? zh : en;
}
