import type { IncomingHttpHeaders } from 'node:http';

export interface Texts {
  en: string;
  zh: string;
}

/** Service texts follow the caller's language; there is one Chinese text for both scripts. */
export const textFor = ({ language }: IncomingHttpHeaders, { en, zh }: Texts) =>
  String(language).startsWith('zh') ? zh : en;
