import type { IncomingHttpHeaders } from 'node:http';

export interface Texts {
  en: string;
  zh: string;
  zhHant: string;
}

/** Service texts follow the caller's language. */
export function textFor({ language }: IncomingHttpHeaders, { en, zh, zhHant }: Texts) {
  if (language === 'zh-tw') return zhHant;
  return String(language).startsWith('zh') ? zh : en;
}

/** For many texts in one place. */
export const speaker = (headers: IncomingHttpHeaders) => (en: string, zh: string, zhHant: string) =>
  textFor(headers, { en, zh, zhHant });

export type Say = ReturnType<typeof speaker>;
