import { FERRIX_PRODUCT, OPTION } from './cardData';
import { REPORT_IDS } from './chartReports';

const card = (type: string, params: unknown) =>
  `$card$${type}[${typeof params === 'string' ? params : JSON.stringify(params)}]$/card$`;

const limitOrder = { side: 0, orderType: 1, currency: 'USD', session: 0, validity: 1 };
const PROPOSED = [
  { ...limitOrder, symbol: 'AAPL', price: 180, quantity: 10 },
  { ...limitOrder, symbol: 'MSFT', price: 405.5, quantity: 1, validity: 0 },
  { symbol: 'TSLA', side: 1, orderType: 0, quantity: 5, session: 1, validity: 1 },
];

const PLACED = [
  { orderId: 1001, accountType: 'paper' },
  { orderId: 1003, accountType: 'live' },
  { orderId: 1004 },
  { orderId: 1002 },
];

const PORTFOLIO = {
  title: 'Calm growth',
  description: 'Three large companies with steady earnings',
  portfolioDetails: [
    { symbol: 'AAPL', percentage: 0.45 },
    { symbol: 'MSFT', percentage: 0.375 },
    { symbol: 'NVDA', percentage: 0.175 },
  ],
};

const CHARTS = [
  `Where the revenue comes from, and how the peers are valued:${card('chart', REPORT_IDS.business)}`,
  `The price has held above its support:${card('chart', REPORT_IDS.price)}`,
  `Volume, and the rates behind it all:${card('chart', `${REPORT_IDS.priceAndVolume},${REPORT_IDS.yieldCurve}`)}`,
];

/** Questions that bring a kind of card, so that anybody can look at it. */
const ANSWERS: Record<string, string> = {
  quote: `Apple is a little higher today.${card('symbol', 'AAPL')}The move is in line with the market.`,
  quotes: `Stocks and products on your list:${card('symbol', ['AAPL', 'TSLA', 'NVDA', '00700.HK', OPTION, FERRIX_PRODUCT].join(','))}Chip makers lead.`,
  order: `Here is the order. Please check it before you confirm.${card('placeOrder', PROPOSED.slice(0, 1))}`,
  orders: `I have prepared three orders. Untick those that you do not want.${card('placeOrder', PROPOSED)}`,
  placed: `Your latest orders:${card('orderDetail', PLACED)}The last one is from an account that is no longer linked.`,
  chart: `Apple has grown again after two flat years.${card('chart', REPORT_IDS.results)}Ask for "charts" to see more.`,
  charts: CHARTS.join(''),
  portfolio: `This mix aims at steady growth.${card('aiPortfolio', PORTFOLIO)}A back-test is no promise.`,
  'trade idea': `Apple trades near its high.${card('symbol', 'AAPL')}Its revenue grows again.${card('chart', REPORT_IDS.results)}A limit order would buy on a dip.${card('placeOrder', PROPOSED.slice(0, 1))}`,
  link: 'To trade from this chat, link your Quintara account.\n\n[Connect Quintara](quintara://auth)',
  deposit: 'You can add money at any time.\n\n[Add money](quintara://deposit)',
  broker: 'With your holdings I can say more.\n\n[Connect](quintara://bind-broker?broker=webull)',
  trader: `This trader did well last month.${card('voskstarId', '7')}Past results say little about the future.`,
  traders: `Traders whom many people follow:${card('voskstarId', '7,8,9')}Past results say little about the future.`,
};

const CONFIRMED = `Done. This is how the first order stands:\n\n${card('orderDetail', PLACED.slice(0, 1))}`;

/** What the button under proposed orders sends, in each language that has it. */
const CONFIRMATION = /^(confirm (all )?orders?\b|confirmar (todas )?las? [oó]rden|确认(全部)?订单|確認(全部)?訂單)/;

export function cardAnswer(question: string): string | undefined {
  if (CONFIRMATION.test(question)) return CONFIRMED;
  return Object.hasOwn(ANSWERS, question) ? ANSWERS[question] : undefined;
}
