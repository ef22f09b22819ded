import type { IncomingHttpHeaders } from 'node:http';

import { textFor } from '../../language';
import { data } from '../../replies';
import type { ServiceParts } from '../../serviceParts';
import { COVERS } from './hotCovers';

const MINUTE_MS = 60_000;
const HOUR_MS = 3_600_000;

/** The news is dated from here, so that a refresh brings the same cards. */
const startedAt = Date.now();

const stock = (tagId: string, name: string, changePercent?: number) => ({ tagId, name, changePercent });

/** Among them one without a cover, one with an option, one with its time in seconds, and both stances. */
export function startHotCards(headers: IncomingHttpHeaders) {
  const say = (en: string, zh: string, zhHant: string) => textFor(headers, { en, zh, zhHant });
  const cover = (name: keyof typeof COVERS) => `http://${headers.host}/covers/${name}.svg`;
  const expiry = new Date(startedAt + 30 * 24 * HOUR_MS).toISOString().slice(2, 10).replaceAll('-', '');
  const cards = [
    {
      news_category: say('Tech', '科技', '科技'),
      title: say(
        'Data-center orders lift chipmakers (Q4)',
        '数据中心订单提振芯片股（第四季度）',
        '資料中心訂單提振晶片股（第四季度）',
      ),
      title_interactive: say(
        'Cloud giants raise their AI budgets again. Can chipmakers keep up?',
        '云巨头再度上调 AI 预算，芯片厂商还跟得上吗？',
        '雲巨頭再度上調 AI 預算，晶片廠商還跟得上嗎？',
      ),
      content: say(
        'Orders for accelerators now reach into next autumn.',
        '加速芯片的订单已排到明年秋季。',
        '加速晶片的訂單已排到明年秋季。',
      ),
      releaseTime: startedAt - 12 * MINUTE_MS,
      tags: [stock('NVDA', 'Nvidia', 3.42), stock('AMD', 'AMD', 2.18), stock('INTC', 'Intel', -0.87)],
      image: cover('chip'),
    },
    {
      news_category: say('Energy', '能源', '能源'),
      title: say('Producers extend their output cuts', '产油国延长减产', '產油國延長減產'),
      title_interactive: say(
        'Crude tops $85 as output cuts run on. Is energy the trade of the quarter?',
        '减产延续，油价站上 85 美元，能源股会是本季主线吗？',
        '減產延續，油價站上 85 美元，能源股會是本季主線嗎？',
      ),
      content: say(
        'Inventories fell for the fourth week in a row.',
        '原油库存连续第四周下降。',
        '原油庫存連續第四週下降。',
      ),
      releaseTime: startedAt - 47 * MINUTE_MS,
      tags: [stock('XOM', 'Exxon Mobil', 1.96), stock('OXY', 'Occidental', 2.74), stock('DAL', 'Delta', -1.53)],
      image: cover('oilField'),
    },
    {
      news_category: say('Macro', '宏观', '宏觀'),
      title: say('Cooler inflation revives hopes of a rate cut', '通胀降温，降息预期升温', '通脹降溫，降息預期升溫'),
      title_interactive: say(
        'Inflation cools for a third month. Who gains most from a rate cut?',
        '通胀连续三个月降温，降息时谁最受益？',
        '通脹連續三個月降溫，降息時誰最受益？',
      ),
      content: say(
        'Futures now price in two cuts by summer.',
        '期货市场预计夏季前将降息两次。',
        '期貨市場預計夏季前將降息兩次。',
      ),
      releaseTime: Math.floor((startedAt - 2 * HOUR_MS) / 1000),
      tags: [stock('TLT', 'Long Treasury ETF', 1.12), stock('IWM', 'Small-cap ETF', 2.05)],
      image: cover('centralBank'),
      action: 'agree',
    },
    {
      news_category: say('Crypto', '加密货币', '加密貨幣'),
      title: say('Bitcoin funds see record inflows', '比特币基金资金流入创新高', '比特幣基金資金流入創新高'),
      title_interactive: say(
        'Record money flows into bitcoin funds. Breakout, or the last leg up?',
        '比特币基金吸金创纪录，是突破还是最后一涨？',
        '比特幣基金吸金創紀錄，是突破還是最後一漲？',
      ),
      content: say(
        'Spot funds took in $2.1 billion in five days.',
        '现货基金五天净流入 21 亿美元。',
        '現貨基金五天淨流入 21 億美元。',
      ),
      releaseTime: startedAt - 5 * HOUR_MS,
      tags: [stock('COIN', 'Coinbase', 11.36), stock('IBIT', 'Bitcoin ETF', 4.81)],
      image: cover('blocks'),
      action: 'disagree',
    },
    {
      news_category: say('Autos', '汽车', '汽車'),
      title: say('Tesla misses its delivery target', '特斯拉交付量不及预期', '特斯拉交付量不及預期'),
      title_interactive: say(
        'Tesla delivers fewer cars, yet call buyers pile in. What do they see?',
        '特斯拉交付不及预期，看涨期权却被抢购，资金在赌什么？',
        '特斯拉交付不及預期，看漲期權卻被搶購，資金在賭什麼？',
      ),
      content: say(
        'Call volume was twice its monthly average.',
        '看涨期权成交量达到月均水平的两倍。',
        '看漲期權成交量達到月均水平的兩倍。',
      ),
      releaseTime: startedAt - 26 * HOUR_MS,
      tags: [stock('TSLA', 'Tesla', -4.27), stock(`TSLA  ${expiry}C00260000|OSUSL`, 'Tesla call', -18.4)],
      image: cover('highway'),
    },
    {
      news_category: say('Forex', '外汇', '外匯'),
      title: say('The dollar falls to a six-month low', '美元跌至六个月低点', '美元跌至六個月低點'),
      title_interactive: say(
        'The dollar slides to a six-month low. Time to look at gold and the yen?',
        '美元跌至半年低点，该关注黄金和日元了吗？',
        '美元跌至半年低點，該關注黃金和日元了嗎？',
      ),
      content: say(
        'The yield gap to Japan is the narrowest in two years.',
        '美日利差收窄至两年来最低。',
        '美日利差收窄至兩年來最低。',
      ),
      releaseTime: startedAt - 72 * HOUR_MS,
      tags: [stock('UUP', 'Dollar ETF', -0.64), stock('GLD', 'Gold ETF', 1.38), stock('FXY', 'Yen ETF')],
    },
  ];
  return cards.map((card, at) => ({ feed_id: `f${at + 1}`, newsId: `n${at + 1}`, action: 'neutral', ...card }));
}

/** The market news of the deck on home. */
export function hotCards({ routes }: ServiceParts) {
  routes.signed('GET /bot/api/hot-card/recommendations', ({ headers }) => data(startHotCards(headers)));
  for (const [name, body] of Object.entries(COVERS)) {
    routes.open(`GET /covers/${name}.svg`, () => ({
      headers: { 'content-type': 'image/svg+xml', 'cache-control': 'max-age=3600' },
      body,
    }));
  }
}
