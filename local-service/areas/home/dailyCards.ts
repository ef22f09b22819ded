/*
 * Builds the three daily cards of the home feed and serves them on a signed route. The route looks
 * up the caller's brief in the broker data, and its presence decides the wording and the middle
 * card that startDailyCards returns. Texts are picked by a speaker made from the request's
 * headers, so one answer keeps to one language.
 */
import type { IncomingHttpHeaders } from 'node:http';

import { speaker } from '../../language';
import { data } from '../../replies';
import type { ServiceParts } from '../../serviceParts';
import { briefOf, callingHolder } from '../brokers/brokerData';

/**
 * Twenty-four hours, not a calendar day: when the clocks change in between, the lesson is dated 7
 * or 9 o'clock instead of 8.
 */
const DAY_MS = 86_400_000;

/** The morning's report, an event, a lesson. Only who has linked a broker is told of holdings. */
export function startDailyCards(headers: IncomingHttpHeaders, hasHoldings = false) {
  // Takes English, simplified and traditional Chinese, in that order.
  const say = speaker(headers);
  // setHours returns milliseconds and not a Date, which is why today can be sent as it is and have
  // DAY_MS taken from it. Eight o'clock is meant in the machine's time zone, and before eight that
  // moment still lies ahead.
  const today = new Date().setHours(8, 0, 0, 0);
  // The keys are translated too: the key is the short label, the value the question behind it. No
  // fixed key can be looked up, and two labels that read the same in one language would merge into
  // one entry. Both middle cards share this object.
  const expectations = {
    [say('What is expected?', '市场预期如何？', '市場預期如何？')]: say(
      "What do analysts expect from Nvidia's earnings?",
      '分析师对英伟达财报有何预期？',
      '分析師對英偉達財報有何預期？',
    ),
  };
  // The figures are fixed text and not taken from the brief. They depend on each other: 7.5% worth
  // $1,140 means shares of about $15,200, so change them together and in all three languages.
  const holding = {
    tag: 'positions_card',
    card_type: say('Your holding', '持仓动态', '持倉動態'),
    card_form: 'position_event',
    title: say('Nvidia reports on Wednesday', '英伟达将于周三发布财报', '英偉達將於週三發布財報'),
    content: say(
      'Your largest position is up **18.4%** since you bought it. Options price in a move of **±7.5%** on the day, about **$1,140** for your shares.',
      '你的第一大持仓自买入以来上涨 **18.4%**。期权隐含财报当日波动 **±7.5%**，对应你的持仓约 **1,140 美元**。',
      '你的第一大持倉自買入以來上漲 **18.4%**。期權隱含財報當日波動 **±7.5%**，對應你的持倉約 **1,140 美元**。',
    ),
    symbol: ['NVDA'],
    ask_prompt: expectations,
    actions: {
      [say('Protect my gain', '保护浮盈', '保護浮盈')]: say(
        'How can I protect my gain in Nvidia before earnings?',
        '财报前如何保护我在英伟达上的浮盈？',
        '財報前如何保護我在英偉達上的浮盈？',
      ),
      [say('Trim or hold', '减仓还是持有', '減倉還是持有')]: say(
        'Should I trim Nvidia or hold it through earnings?',
        '财报前我应该减仓英伟达还是继续持有？',
        '財報前我應該減倉英偉達還是繼續持有？',
      ),
    },
    card_time: today,
    event_types: ['earnings'],
  };
  // Tells of the same report without a word about the reader's shares. Its tag is that of the
  // morning brief, so the tag alone does not tell those two apart.
  const event = {
    tag: 'daily_report_card',
    card_type: say('Coming up', '即将到来', '即將到來'),
    card_form: 'report_card',
    title: say('Chipmakers open their books this week', '芯片公司本周公布业绩', '晶片公司本週公布業績'),
    content: say(
      'Nvidia reports on Wednesday. Options price in a move of **±7.5%** on the day.',
      '英伟达将于周三发布财报。期权隐含当日波动 **±7.5%**。',
      '英偉達將於週三發布財報。期權隱含當日波動 **±7.5%**。',
    ),
    symbol: ['NVDA'],
    ask_prompt: expectations,
    actions: {
      [say('Prepare for the report', '为财报做准备', '為財報做準備')]: say(
        "What should I watch in Nvidia's earnings report?",
        '英伟达财报中我应该关注什么？',
        '英偉達財報中我應該關注什麼？',
      ),
    },
    card_time: today,
    event_types: ['earnings'],
  };
  // There are three cards either way. In the first, hasHoldings adds the sentence about 46% and
  // the action on exposure; spreading false adds no key, so otherwise "Plan my day" is the only
  // action.
  return [
    {
      tag: 'daily_report_card',
      card_type: say('Morning brief', '今日晨报', '今日晨報'),
      card_form: 'report_card',
      title: say(
        'Chipmakers lead the market higher as yields ease',
        '美债收益率回落，芯片股领涨大盘',
        '美債收益率回落，晶片股領漲大盤',
      ),
      content: say(
        `The Nasdaq closed **+1.2%** yesterday on strong data-center orders, and the 10-year yield fell to **4.18%**. ${hasHoldings ? 'Tech is now **46%** of your portfolio. ' : ''}Futures point to a calm open.`,
        `数据中心订单强劲，纳指昨日收涨 **1.2%**，十年期美债收益率降至 **4.18%**。${hasHoldings ? '科技股目前占你组合的 **46%**。' : ''}期货显示今日平稳开盘。`,
        `資料中心訂單強勁，納指昨日收漲 **1.2%**，十年期美債收益率降至 **4.18%**。${hasHoldings ? '科技股目前占你組合的 **46%**。' : ''}期貨顯示今日平穩開盤。`,
      ),
      symbol: ['NVDA', 'AAPL', 'QQQ'],
      ask_prompt: {
        [say('Why did tech rise?', '科技股为何上涨？', '科技股為何上漲？')]: say(
          'Why did tech stocks rise today?',
          '今天科技股为什么上涨？',
          '今天科技股為什麼上漲？',
        ),
        [say('What could turn it?', '行情会反转吗？', '行情會反轉嗎？')]: say(
          'What could end the rise in tech stocks?',
          '哪些因素可能终结科技股的涨势？',
          '哪些因素可能終結科技股的漲勢？',
        ),
      },
      actions: {
        ...(hasHoldings && {
          [say('Check my exposure', '查看科技股敞口', '查看科技股敞口')]: say(
            'How exposed am I to tech?',
            '我的科技股敞口有多大？',
            '我的科技股敞口有多大？',
          ),
        }),
        [say('Plan my day', '制定今日计划', '制定今日計劃')]: say(
          'What should I watch today?',
          '今天我应该关注什么？',
          '今天我應該關注什麼？',
        ),
      },
      card_time: today,
      event_types: ['earnings', 'macro'],
    },
    hasHoldings ? holding : event,
    {
      tag: 'investor_education_card',
      card_type: say('Two-minute lesson', '投资小课堂', '投資小課堂'),
      card_form: 'concept',
      title: say('Why a loss weighs more than a gain', '为什么亏损比盈利更「重」', '為什麼虧損比盈利更「重」'),
      content: say(
        'A stock that falls **20%** has to rise **25%** to get back. After a fall of **50%** it has to double. That is why the size of a position matters more than its timing.',
        '一只股票下跌 **20%** 后，需要上涨 **25%** 才能回本；下跌 **50%** 则需要翻倍。因此，仓位大小比买入时机更重要。',
        '一檔股票下跌 **20%** 後，需要上漲 **25%** 才能回本；下跌 **50%** 則需要翻倍。因此，倉位大小比買入時機更重要。',
      ),
      symbol: [],
      ask_prompt: {},
      actions: {
        [say('Teach me position sizing', '学习仓位管理', '學習倉位管理')]: say(
          'How do I choose the size of a position?',
          '如何确定一笔持仓的大小？',
          '如何確定一筆持倉的大小？',
        ),
      },
      card_time: today - DAY_MS,
    },
  ];
}

export function dailyCards({ routes, state }: ServiceParts) {
  // Bound to the state once, when the routes are set up; the function it returns then finds the
  // holder for each call.
  const holderOf = callingHolder(state);
  routes.signed('GET /bot/api/hot-card/feed-cards', (call) => {
    // Only undefined counts as no holdings. The same brief chooses the cards and goes out beside
    // them, so the two agree within one answer.
    const brief = briefOf(holderOf(call));
    return data(startDailyCards(call.headers, brief !== undefined), { brief });
  });
}
