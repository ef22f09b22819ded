import { data, refusal } from '../../replies';
import type { Call } from '../../router';
import type { ServiceParts } from '../../serviceParts';

export const OPTION = 'AAPL  280121C00200000|OSUSL';
export const FERRIX_PRODUCT = 'TSLA  280121P00220000|OSUSS';

const INSTRUMENTS = new Map(
  Object.entries({
    AAPL: { name: 'Apple', tradePrice: 189.5, changePercent: 1.23 },
    MSFT: { name: 'Microsoft', tradePrice: 412.3, changePercent: 0.46 },
    TSLA: { name: 'Tesla', tradePrice: 242.18, changePercent: -2.15 },
    NVDA: { name: 'NVIDIA', tradePrice: 131.6, changePercent: 3.08 },
    '00700.HK': { name: 'Tencent', tradePrice: 'HK$418.2', changePercent: '-0.62' },
    [OPTION]: { name: 'Apple Bull', tradePrice: 14.35, changePercent: 5.9 },
    [FERRIX_PRODUCT]: { name: 'Tesla Ferrix', tradePrice: 9.8, changePercent: 0.4 },
  }),
);

const ORDER = { instrument: 1, side: 0, orderType: 1, stop: 0, quantity: 10, session: 0, validity: 1 };
const filled = (quantity: number, price: number) => ({
  filledQuantity: quantity,
  lastQuantity: quantity,
  filledPrice: price,
});

const ORDERS = new Map([
  ['1001', { ...ORDER, accountType: 'paper', symbol: 'AAPL', orderStatus: 2, price: 180, ...filled(10, 179.9) }],
  [
    '1003',
    {
      ...ORDER,
      accountType: 'live',
      symbol: 'TSLA',
      orderStatus: 1,
      side: 1,
      orderType: 0,
      price: 0,
      ...filled(3, 242.2),
    },
  ],
  ['1004', { ...ORDER, symbol: 'MSFT', orderStatus: 6, price: 405.5, ...filled(0, 0) }],
]);
const ORDER_OF_EARLIER_ACCOUNT = '1002';

const MOMENT = { type: 1, openClose: 1, heavily: false, fullClosing: false, companyName: 'Apple', symbol: 'AAPL' };
const PUBLIC = { momentVisible: true };

const TRADERS = [
  { userId: 7, monthYieldRate: 4.2, userPrivacy: PUBLIC, lastMoment: MOMENT },
  { userId: 8, monthYieldRate: -3.5, userPrivacy: PUBLIC, lastMoment: { ...MOMENT, type: 2, symbol: OPTION } },
  { userId: 9, monthYieldRate: 12.8, userPrivacy: { momentVisible: false }, lastMoment: MOMENT },
];

/** A coloured square with one letter; a grey one for the placeholder. */
function monogram(name: string) {
  const hue = [...name].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 360, 7);
  const [fill, letter] = name === 'placeholder' ? ['#e5e7eb', ''] : [`hsl(${hue} 50% 42%)`, /\w/.exec(name)?.[0] ?? ''];
  return `<svg xmlns="http://www.w3.org/2000/svg" width="120" height="120" viewBox="0 0 24 24">
<rect width="24" height="24" fill="${fill}"/>
<text x="12" y="16.4" text-anchor="middle" font-family="sans-serif" font-size="12" font-weight="700" fill="#fff">${letter}</text>
</svg>`;
}

const logoUrl = ({ headers }: Call, name: string) => `http://${headers.host}/logos/${encodeURIComponent(name)}.svg`;

/** Quotes, placed orders and star traders, as the cards in answers ask for them. */
export function cardData({ routes }: ServiceParts) {
  routes.signed('GET /bot/ticker/api/tickers/:symbols', (call) => {
    const tickers = (call.params.symbols ?? '').split(',').flatMap((symbol) => {
      const name = INSTRUMENTS.get(symbol)?.name;
      if (!name) return [];
      const [market, currency] = symbol.endsWith('.HK') ? ['HK', 'HKD'] : ['US', 'USD'];
      return { symbol, name, logo: logoUrl(call, name), market, currency, instrument: symbol.includes('|') ? 2 : 1 };
    });
    return data(tickers);
  });

  routes.signed('GET /bot/ticker/api/markets/:market/ticks/:symbol/latest', ({ params }) => {
    const instrument = INSTRUMENTS.get(params.symbol ?? '');
    return data(instrument ? { tradePrice: instrument.tradePrice, changePercent: instrument.changePercent } : null);
  });

  routes.signed('GET /bot/ticker/api/options/:symbol', () => data({ optionInfo: { yearYield: 12.5 } }));

  routes.signed('GET /bot/portfolio/api/orders/:orderId', (call) => {
    const { orderId = '' } = call.params;
    if (orderId === ORDER_OF_EARLIER_ACCOUNT) return refusal(1600006, '');
    const order = ORDERS.get(orderId);
    if (!order) return refusal(404, 'no such order');
    const companyName = INSTRUMENTS.get(order.symbol)?.name ?? order.symbol;
    return data({ ...order, companyName, logoUrl: logoUrl(call, companyName) });
  });

  routes.signed('GET /bot/social/api/voskStar/list', (call) => {
    const asked = TRADERS.filter(({ userId }) => call.query.getAll('userIds').includes(String(userId)));
    return data(
      asked.map((trader) => ({
        ...trader,
        name: `Trader ${trader.userId}`,
        avatar: logoUrl(call, `${trader.userId}-trader`),
      })),
    );
  });

  routes.open('GET /logos/:file', ({ params }) => ({
    headers: { 'content-type': 'image/svg+xml' },
    body: monogram((params.file ?? '').replace(/\.svg$/, '')),
  }));
}
