/*
 * Turns certain questions into canned answers in which texts alternate with card markers.
 * cardAnswer first looks for a confirmation of orders, which it places through the caller's
 * function and reports in an orderDetail card; otherwise it looks the question up by its exact
 * text. Proposals and confirmations are tied together by the placeOrder marker: card writes it,
 * and PROPOSAL reads it back from the earlier answer.
 */
import type { Say } from '../../language';
import { FERRIX_PRODUCT, OPTION } from '../market';
import { REPORT_IDS } from './chartReports';
import { APPLE_ORDER, type PlacedOrder, type ProposedOrder, THREE_ORDERS } from './orders';

/**
 * A string goes in as it is, anything else as JSON. So card('symbol', 'AAPL') gives
 * $card$symbol[AAPL]$/card$, while a list of orders ends up in double brackets, on which PROPOSAL
 * relies.
 */
const card = (type: string, params: unknown) =>
  `$card$${type}[${typeof params === 'string' ? params : JSON.stringify(params)}]$/card$`;

/**
 * These ids have to match the samples in orders.ts. The order route knows 1001, 1003 and 1004, and
 * refuses 1002 on purpose; the account types agree with those stored there.
 */
const PLACED = [
  { orderId: 1001, accountType: 'paper' },
  { orderId: 1003, accountType: 'live' },
  { orderId: 1004 },
  { orderId: 1002 },
];

/**
 * The shares are fractions that add up to 1: 0.45 + 0.375 + 0.175.
 */
const portfolio = (say: Say) => ({
  title: say('Calm growth', '稳健增长', '穩健增長'),
  description: say('Three large companies with steady earnings', '三家盈利稳定的大公司', '三家盈利穩定的大公司'),
  portfolioDetails: [
    { symbol: 'AAPL', percentage: 0.45 },
    { symbol: 'MSFT', percentage: 0.375 },
    { symbol: 'NVDA', percentage: 0.175 },
  ],
});

/** Questions that bring a kind of card, so that anybody can look at it. Texts and cards take turns. */
const ANSWERS: Record<string, (say: Say) => string[]> = {
  quote: (say) => [
    say('Apple is a little higher today.', '苹果今天小幅上涨。', '蘋果今天小幅上漲。'),
    card('symbol', 'AAPL'),
    say('The move is in line with the market.', '走势与大盘一致。', '走勢與大盤一致。'),
  ],
  // One card takes several symbols, separated by commas, as the tickers route splits them.
  quotes: (say) => [
    say('Stocks and products on your list:', '你关注的股票和产品：', '你關注的股票和產品：'),
    card('symbol', ['AAPL', 'TSLA', 'NVDA', '00700.HK', OPTION, FERRIX_PRODUCT].join(',')),
    say('Chip makers lead.', '芯片股领涨。', '晶片股領漲。'),
  ],
  order: (say) => [
    say(
      'Here is the order. Please check it before you confirm.',
      '订单已准备好，确认前请核对。',
      '訂單已準備好，確認前請核對。',
    ),
    card('placeOrder', [APPLE_ORDER]),
  ],
  orders: (say) => [
    say(
      'I have prepared three orders. Untick those that you do not want.',
      '我准备了三笔订单，请取消勾选不需要的。',
      '我準備了三筆訂單，請取消勾選不需要的。',
    ),
    card('placeOrder', THREE_ORDERS),
  ],
  placed: (say) => [
    say('Your latest orders:', '你最近的订单：', '你最近的訂單：'),
    card('orderDetail', PLACED),
    say(
      'The last one is from an account that is no longer linked.',
      '最后一笔来自已解除关联的账户。',
      '最後一筆來自已解除關聯的帳戶。',
    ),
  ],
  chart: (say) => [
    say('Apple has grown again after two flat years.', '苹果在两年持平后恢复增长。', '蘋果在兩年持平後恢復增長。'),
    card('chart', REPORT_IDS.results),
    say('Ask for "charts" to see more.', '输入 "charts" 可查看更多图表。', '輸入 "charts" 可查看更多圖表。'),
  ],
  // The last card names two reports in one marker, separated by a comma.
  charts: (say) => [
    say('Where the revenue comes from, and how the peers are valued:', '收入来源与同业估值：', '收入來源與同業估值：'),
    card('chart', REPORT_IDS.business),
    say('The price has held above its support:', '股价守住了支撑位：', '股價守住了支撐位：'),
    card('chart', REPORT_IDS.price),
    say('Volume, and the rates behind it all:', '成交量，以及背后的利率：', '成交量，以及背後的利率：'),
    card('chart', `${REPORT_IDS.priceAndVolume},${REPORT_IDS.yieldCurve}`),
  ],
  portfolio: (say) => [
    say('This mix aims at steady growth.', '这一组合追求稳健增长。', '這一組合追求穩健增長。'),
    card('aiPortfolio', portfolio(say)),
    say('A back-test is no promise.', '回测不代表未来收益。', '回測不代表未來收益。'),
  ],
  'trade idea': (say) => [
    say('Apple trades near its high.', '苹果股价接近高点。', '蘋果股價接近高點。'),
    card('symbol', 'AAPL'),
    say('Its revenue grows again.', '收入恢复增长。', '收入恢復增長。'),
    card('chart', REPORT_IDS.results),
    say('A limit keeps the price in hand.', '限价单可以锁定价格。', '限價單可以鎖定價格。'),
    card('placeOrder', [APPLE_ORDER]),
  ],
  // This is a Markdown link instead of a card. The parts of an answer are joined with nothing
  // between them, so the link brings its own blank line to stand as a paragraph.
  link: (say) => [
    say(
      'To trade from this chat, link your Quintara account.',
      '要在对话中交易，请关联你的 Quintara 账户。',
      '要在對話中交易，請關聯你的 Quintara 帳戶。',
    ),
    `\n\n[${say('Connect Quintara', '关联 Quintara', '關聯 Quintara')}](quintara://auth)`,
  ],
  deposit: (say) => [
    say('You can add money at any time.', '你可以随时入金。', '你可以隨時入金。'),
    `\n\n[${say('Add money', '入金', '入金')}](quintara://deposit)`,
  ],
  broker: (say) => [
    say('With your holdings I can say more.', '了解你的持仓后，我能说得更具体。', '了解你的持倉後，我能說得更具體。'),
    `\n\n[${say('Connect', '连接', '連接')}](quintara://bind-broker?broker=webull)`,
  ],
  trader: (say) => [
    say('This trader did well last month.', '这位交易者上月表现出色。', '這位交易者上月表現出色。'),
    card('voskstarId', '7'),
    say('Past results say little about the future.', '过往业绩不代表未来。', '過往業績不代表未來。'),
  ],
  traders: (say) => [
    say('Traders whom many people follow:', '很多人关注的交易者：', '很多人關注的交易者：'),
    card('voskstarId', '7,8,9'),
    say('Past results say little about the future.', '过往业绩不代表未来。', '過往業績不代表未來。'),
  ],
};

/** What the button under proposed orders sends, in each language that has it. */
const CONFIRMATION = /^(confirm (all )?orders?\b|confirmar (todas )?las? [oó]rden|确认(全部)?订单|確認(全部)?訂單)/;

/**
 * Captures the inner JSON list of the first placeOrder card. The lazy match stops at the first
 * closing marker, so later cards stay out, and the s flag allows line breaks in the JSON. Without
 * a g flag the pattern keeps no position between calls, so test and exec can share it.
 */
const PROPOSAL = /\$card\$placeOrder\[(\[.*?\])\]\$\/card\$/s;

/**
 * Uses the same pattern as confirmedOrders, so an answer that passes here has a list to read the
 * orders from.
 */
export const proposesOrders = (answer: string) => PROPOSAL.test(answer);

/** The orders of a proposal that the question confirms: "Confirm orders #1, #3" means two of them. */
function confirmedOrders(question: string, proposal = ''): ProposedOrder[] {
  // Without an earlier proposal nothing matches, and the Apple order takes its place.
  const json = PROPOSAL.exec(proposal)?.[1];
  const proposed = json ? (JSON.parse(json) as ProposedOrder[]) : [APPLE_ORDER];
  // The numbers count from 1: with three proposed orders, "#1, #3" picks indexes 0 and 2. A number
  // outside the list, such as #0 or #9, is dropped, and a question without numbers confirms the
  // whole proposal.
  const numbers = [...question.matchAll(/#(\d+)/g)].map(([, number]) => Number(number));
  return numbers.length > 0 ? numbers.flatMap((number) => proposed[number - 1] ?? []) : proposed;
}

/**
 * What an answer needs from its chat: the language, the earlier proposal and a way to place
 * orders.
 */
export interface AnswerContext {
  say: Say;
  /** The chat's newest answer that proposes orders. */
  proposal?: string;
  /**
   * Has a lasting effect and returns only what the orderDetail card needs: the id and the account.
   */
  place: (order: ProposedOrder) => PlacedOrder;
}

/**
 * Returns undefined if the question is neither a confirmation nor a key of ANSWERS, so the caller
 * can answer in another way. Both checks are case-sensitive: "quote" finds an entry, "Quote" does
 * not.
 */
export function cardAnswer(question: string, { say, proposal, place }: AnswerContext): string | undefined {
  if (CONFIRMATION.test(question)) {
    // Each order is placed before the text is put together, because the card shows the ids that
    // placing returns.
    const placed = confirmedOrders(question, proposal).map(place);
    return `${say('Done. This is how it stands:', '已完成，当前状态：', '已完成，目前狀態：')}\n\n${card('orderDetail', placed)}`;
  }
  // The check for an own key keeps a question such as "constructor" from finding what every object
  // inherits.
  return Object.hasOwn(ANSWERS, question) ? ANSWERS[question]?.(say).join('') : undefined;
}
