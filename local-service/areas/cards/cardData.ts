/*
 * Answers the lookups that cards make for instruments and traders, and draws the pictures they
 * refer to. Ticker and trader answers contain addresses built by logoUrl, which lead back to the
 * open logo route; there monogram makes an SVG from the name alone. No picture is stored, and the
 * data is fixed except for those addresses.
 */
import { data } from '../../replies';
import type { Call } from '../../router';
import type { ServiceParts } from '../../serviceParts';
import { INSTRUMENTS, OPTION } from '../market';

const MOMENT = { type: 1, openClose: 1, heavily: false, fullClosing: false, companyName: 'Apple', symbol: 'AAPL' };
const PUBLIC = { momentVisible: true };

const TRADERS = [
  { userId: 7, monthYieldRate: 4.2, userPrivacy: PUBLIC, lastMoment: MOMENT },
  { userId: 8, monthYieldRate: -3.5, userPrivacy: PUBLIC, lastMoment: { ...MOMENT, type: 2, symbol: OPTION } },
  { userId: 9, monthYieldRate: 12.8, userPrivacy: { momentVisible: false }, lastMoment: MOMENT },
];

/** A coloured square with one letter; a grey one for the placeholder. */
function monogram(name: string) {
  // Hashes the name to a hue from 0 to 359, so a name keeps its colour on every request. "A" gives
  // (7 * 31 + 65) % 360 = 282.
  const hue = [...name].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 360, 7);
  // The letter is the first ASCII letter, digit or underscore, so "7-trader" shows 7. A name
  // without one gets a plain square.
  const [fill, letter] = name === 'placeholder' ? ['#e5e7eb', ''] : [`hsl(${hue} 50% 42%)`, /\w/.exec(name)?.[0] ?? ''];
  return `<svg xmlns="http://www.w3.org/2000/svg" width="120" height="120" viewBox="0 0 24 24">
<rect width="24" height="24" fill="${fill}"/>
<text x="12" y="16.4" text-anchor="middle" font-family="sans-serif" font-size="12" font-weight="700" fill="#fff">${letter}</text>
</svg>`;
}

/**
 * The address uses the host that the client itself called, so it can be reached from there.
 * Encoding keeps a name with a space or slash within one path segment.
 */
export const logoUrl = ({ headers }: Call, name: string) =>
  `http://${headers.host}/logos/${encodeURIComponent(name)}.svg`;

/** Quotes and star traders, as the cards in answers ask for them. */
export function cardData({ routes }: ServiceParts) {
  routes.signed('GET /bot/ticker/api/tickers/:symbols', (call) => {
    // Unknown symbols are left out and the others keep their order, so the answer can be shorter
    // than the request.
    const tickers = (call.params.symbols ?? '').split(',').flatMap((symbol) => {
      const name = INSTRUMENTS.get(symbol)?.name;
      if (!name) return [];
      // The suffix alone decides: 00700.HK gets HK and HKD, and a symbol without it gets US and
      // USD.
      const [market, currency] = symbol.endsWith('.HK') ? ['HK', 'HKD'] : ['US', 'USD'];
      return { symbol, name, logo: logoUrl(call, name), market, currency, instrument: symbol.includes('|') ? 2 : 1 };
    });
    return data(tickers);
  });

  routes.signed('GET /bot/ticker/api/markets/:market/ticks/:symbol/latest', ({ params }) => {
    const instrument = INSTRUMENTS.get(params.symbol ?? '');
    // An unknown symbol gives null here, whereas the tickers route leaves it out.
    return data(instrument ? { tradePrice: instrument.tradePrice, changePercent: instrument.changePercent } : null);
  });

  routes.signed('GET /bot/ticker/api/options/:symbol', () => data({ optionInfo: { yearYield: 12.5 } }));

  routes.signed('GET /bot/social/api/voskStar/list', (call) => {
    // The ids come as a repeated parameter, userIds=7&userIds=9, and are compared as text. The
    // result follows the order of TRADERS, not that of the query.
    const asked = TRADERS.filter(({ userId }) => call.query.getAll('userIds').includes(String(userId)));
    return data(
      asked.map((trader) => ({
        ...trader,
        name: `Trader ${trader.userId}`,
        avatar: logoUrl(call, `${trader.userId}-trader`),
      })),
    );
  });

  // Takes off the ending that logoUrl added, so that monogram gets the bare name.
  routes.open('GET /logos/:file', ({ params }) => ({
    headers: { 'content-type': 'image/svg+xml' },
    body: monogram((params.file ?? '').replace(/\.svg$/, '')),
  }));
}
