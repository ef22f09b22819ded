/*
 * Builds the deck of market news and serves it along with its cover pictures. Names and changes of
 * stocks come from INSTRUMENTS, texts from a speaker made for the request's headers, and times
 * from a moment fixed when the module loads. The keys of COVERS name both the addresses in the
 * cards and the open routes, so a cover in a card has a route to answer it.
 */
import type { IncomingHttpHeaders } from 'node:http';

import { speaker } from '../../language';
import { data } from '../../replies';
import type { ServiceParts } from '../../serviceParts';
import { INSTRUMENTS } from '../market';
import { COVERS } from './hotCovers';

const MINUTE_MS = 60_000;
const HOUR_MS = 3_600_000;

/** The news is dated from here, so that a refresh brings the same cards. */
const startedAt = Date.now();

/**
 * A ticker that INSTRUMENTS lacks does not fail: the ticker itself becomes the name, and
 * changePercent stays undefined, which JSON leaves out.
 */
function stock(tagId: string) {
  const { name = tagId, changePercent } = INSTRUMENTS.get(tagId) ?? {};
  return { tagId, name, changePercent };
}

/** Each headline begins with the title, which a question names. Among them one without a cover, one with an option, one with its time in seconds, and both stances. */
export function startHotCards(headers: IncomingHttpHeaders) {
  const say = speaker(headers);
  // The type ties the name to the keys of COVERS, so a misspelt cover does not compile. The
  // address repeats the host and port the caller used, so the picture is fetched from where the
  // feed was reached.
  const cover = (name: keyof typeof COVERS) => `http://${headers.host}/covers/${name}.svg`;
  // Gives the option below a date still to come, thirty days after the start, as six digits:
  // 2031-03-09 is cut to 31-03-09 and becomes 310309. The day is that of UTC. In the symbol TSLA
  // is padded to six places, and after the date come C for a call and the strike in thousandths,
  // so 00260000 is 260 dollars.
  const expiry = new Date(startedAt + 30 * 24 * HOUR_MS).toISOString().slice(2, 10).replaceAll('-', '');
  // Newest first, from 12 minutes to 72 hours before the start. The macro card's time is divided
  // by 1000 and rounded down, so its number is far smaller than its neighbours' although it lies
  // between them in age.
  const cards = [
    {
      news_category: say('Tech', '科技', '科技'),
      title: say(
        'Data-center orders lift chipmakers (Q4)',
        '数据中心订单提振芯片股（第四季度）',
        '資料中心訂單提振晶片股（第四季度）',
      ),
      title_interactive: say(
        'Data-center orders lift chipmakers. Cloud budgets grow: can supply keep up?',
        '数据中心订单提振芯片股，云巨头再加预算，产能跟得上吗？',
        '資料中心訂單提振晶片股，雲巨頭再加預算，產能跟得上嗎？',
      ),
      content: say(
        'Orders for accelerators now reach into next autumn.',
        '加速芯片的订单已排到明年秋季。',
        '加速晶片的訂單已排到明年秋季。',
      ),
      releaseTime: startedAt - 12 * MINUTE_MS,
      tags: [stock('NVDA'), stock('AMD'), stock('INTC')],
      image: cover('chip'),
    },
    {
      news_category: say('Energy', '能源', '能源'),
      title: say('Producers extend their output cuts', '产油国延长减产', '產油國延長減產'),
      title_interactive: say(
        'Producers extend their output cuts. Crude falls anyway: is energy cheap now?',
        '产油国延长减产，油价仍然下跌，能源股便宜了吗？',
        '產油國延長減產，油價仍然下跌，能源股便宜了嗎？',
      ),
      content: say(
        'Inventories grew for the third week in a row.',
        '原油库存连续第三周增加。',
        '原油庫存連續第三週增加。',
      ),
      releaseTime: startedAt - 47 * MINUTE_MS,
      tags: [stock('XOM'), stock('OXY'), stock('DAL')],
      image: cover('oilField'),
    },
    {
      news_category: say('Macro', '宏观', '宏觀'),
      title: say('Cooler inflation revives hopes of a rate cut', '通胀降温，降息预期升温', '通脹降溫，降息預期升溫'),
      title_interactive: say(
        'Cooler inflation revives hopes of a rate cut. Who would gain most?',
        '通胀降温，降息预期升温，谁最受益？',
        '通脹降溫，降息預期升溫，誰最受益？',
      ),
      content: say(
        'Futures now price in two cuts by summer.',
        '期货市场预计夏季前将降息两次。',
        '期貨市場預計夏季前將降息兩次。',
      ),
      releaseTime: Math.floor((startedAt - 2 * HOUR_MS) / 1000),
      tags: [stock('TLT'), stock('IWM')],
      image: cover('centralBank'),
      action: 'agree',
    },
    {
      news_category: say('Crypto', '加密货币', '加密貨幣'),
      title: say('Record inflows into bitcoin funds', '比特币基金资金流入创新高', '比特幣基金資金流入創新高'),
      title_interactive: say(
        'Record inflows into bitcoin funds. Breakout, or the last leg up?',
        '比特币基金资金流入创新高，是突破还是最后一涨？',
        '比特幣基金資金流入創新高，是突破還是最後一漲？',
      ),
      content: say(
        'Spot funds took in $2.1 billion in five days.',
        '现货基金五天净流入 21 亿美元。',
        '現貨基金五天淨流入 21 億美元。',
      ),
      releaseTime: startedAt - 5 * HOUR_MS,
      tags: [stock('COIN'), stock('IBIT')],
      image: cover('blocks'),
      action: 'disagree',
    },
    {
      news_category: say('Autos', '汽车', '汽車'),
      title: say('Tesla misses its delivery target', '特斯拉交付量不及预期', '特斯拉交付量不及預期'),
      title_interactive: say(
        'Tesla misses its delivery target, yet call buyers pile in. What do they see?',
        '特斯拉交付量不及预期，看涨期权却被抢购，资金在赌什么？',
        '特斯拉交付量不及預期，看漲期權卻被搶購，資金在賭什麼？',
      ),
      content: say(
        'Call volume was twice its monthly average.',
        '看涨期权成交量达到月均水平的两倍。',
        '看漲期權成交量達到月均水平的兩倍。',
      ),
      releaseTime: startedAt - 26 * HOUR_MS,
      tags: [stock('TSLA'), { tagId: `TSLA  ${expiry}C00260000|OSUSL`, name: 'Tesla call', changePercent: -18.4 }],
      image: cover('highway'),
    },
    {
      news_category: say('Forex', '外汇', '外匯'),
      title: say('The dollar falls to a six-month low', '美元跌至六个月低点', '美元跌至六個月低點'),
      title_interactive: say(
        'The dollar falls to a six-month low. Time to look at gold and the yen?',
        '美元跌至六个月低点，该关注黄金和日元了吗？',
        '美元跌至六個月低點，該關注黃金和日元了嗎？',
      ),
      content: say(
        'The yield gap to Japan is the narrowest in two years.',
        '美日利差收窄至两年来最低。',
        '美日利差收窄至兩年來最低。',
      ),
      releaseTime: startedAt - 72 * HOUR_MS,
      tags: [stock('UUP'), stock('GLD'), stock('FXY')],
    },
  ];
  // The card is spread last, so its own action wins over the neutral one: the third card agrees,
  // the fourth disagrees, the rest stay neutral. Ids follow the place, f3 and n3 for the third, so
  // a card put in between shifts the ids after it.
  return cards.map((card, at) => ({ feed_id: `f${at + 1}`, newsId: `n${at + 1}`, action: 'neutral', ...card }));
}

/** The market news of the deck on home. */
export function hotCards({ routes }: ServiceParts) {
  // Built anew for each request, because language and host come from its headers; ids and times
  // stay the same.
  routes.signed('GET /bot/api/hot-card/recommendations', ({ headers }) => data(startHotCards(headers)));
  // The bodies are finished strings, so a request draws nothing. A client may keep a picture for
  // an hour and can show the old one that long after a drawing changes.
  for (const [name, body] of Object.entries(COVERS)) {
    routes.open(`GET /covers/${name}.svg`, () => ({
      headers: { 'content-type': 'image/svg+xml', 'cache-control': 'max-age=3600' },
      body,
    }));
  }
}
