import type { IncomingHttpHeaders } from 'node:http';

/** Stands for the service's own address, which is known only once somebody calls. */
const HERE = '{service}';

export const SOURCES = {
  markets: { title: 'Markets today', summary: 'Stocks rose a little.' },
  hedging: { title: 'Hedging explained', summary: 'What a hedge costs.' },
};

/** A source of a sample answer, which leads to a page of this service. */
export const source = (name: keyof typeof SOURCES) => ({ ...SOURCES[name], url: `${HERE}/news/${name}` });

/** The app shows secure pages only, and fetches those of localhost over plain http. */
export function withOwnAddress(json: string, { host = '' }: IncomingHttpHeaders) {
  const scheme = /^localhost(:|$)/.test(host) ? 'https' : 'http';
  return json.replaceAll(HERE, `${scheme}://${host}`);
}
