import type { Texts } from '../../language';

interface StartSkill {
  id: string;
  title: Texts;
  /** Strokes on a field of 24 × 24. */
  icon: { color: string; path: string };
  options: [title: Texts, prompt: Texts][];
}

export const START_SKILLS: StartSkill[] = [
  {
    id: 'hot_trades',
    title: { en: 'Hot trades', zh: '热门交易', zhHant: '熱門交易' },
    icon: {
      color: '#F2592B',
      path: 'M12 3c1 4 6 6 6 11a6 6 0 0 1-12 0c0-2 1-3.5 2-4.5c.3 1.5 1 2.5 2 2.5c0-3 0-6 2-9',
    },
    options: [
      [
        { en: "Today's biggest movers", zh: '今日异动榜', zhHant: '今日異動榜' },
        {
          en: 'Which stocks move most today, and why?',
          zh: '今天哪些股票波动最大？原因是什么？',
          zhHant: '今天哪些股票波動最大？原因是什麼？',
        },
      ],
      [
        { en: 'Where the money is flowing', zh: '资金流向哪里', zhHant: '資金流向哪裡' },
        {
          en: 'Which sectors are drawing money this week?',
          zh: '本周资金正在流入哪些板块？',
          zhHant: '本週資金正在流入哪些板塊？',
        },
      ],
      [
        { en: 'Unusual volume before the open', zh: '盘前放量个股', zhHant: '盤前放量個股' },
        {
          en: 'Which stocks show unusual volume before the open?',
          zh: '盘前有哪些股票成交量异常？',
          zhHant: '盤前有哪些股票成交量異常？',
        },
      ],
    ],
  },
  {
    id: 'stock_pick',
    title: { en: 'Stock picker', zh: '智能选股', zhHant: '智慧選股' },
    icon: { color: '#2D6BFF', path: 'M4 11a7 7 0 1 0 14 0a7 7 0 1 0-14 0M16.5 16.5L21 21M8 12.5l2-2.5l2 1.5l2-2.5' },
    options: [
      [
        { en: 'Quality companies at a fair price', zh: '估值合理的优质公司', zhHant: '估值合理的優質公司' },
        {
          en: 'Find profitable companies that trade below their five-year valuation',
          zh: '筛选估值低于五年均值的盈利公司',
          zhHant: '篩選估值低於五年均值的盈利公司',
        },
      ],
      [
        { en: 'Dividends that keep growing', zh: '股息持续增长', zhHant: '股息持續增長' },
        {
          en: 'Which companies have raised their dividend for ten years in a row?',
          zh: '哪些公司连续十年提高股息？',
          zhHant: '哪些公司連續十年提高股息？',
        },
      ],
      [
        { en: 'Suppliers of the AI build-out', zh: 'AI 基建供应链', zhHant: 'AI 基建供應鏈' },
        {
          en: 'Which suppliers gain most from spending on AI data centers?',
          zh: '哪些供应商最受益于 AI 数据中心投资？',
          zhHant: '哪些供應商最受益於 AI 資料中心投資？',
        },
      ],
      [
        { en: 'Breaking out to new highs', zh: '突破新高', zhHant: '突破新高' },
        {
          en: 'Screen for stocks breaking out to a 52-week high',
          zh: '筛选突破 52 周新高的股票',
          zhHant: '篩選突破 52 週新高的股票',
        },
      ],
    ],
  },
  {
    id: 'portfolio_diagnosis',
    title: { en: 'Portfolio check-up', zh: '组合体检', zhHant: '組合體檢' },
    icon: { color: '#159C58', path: 'M11 4a8.5 8.5 0 1 0 9 9h-9zM15 3.5a8 8 0 0 1 5.5 5.5H15z' },
    options: [
      [
        { en: 'Is it balanced?', zh: '配置是否均衡', zhHant: '配置是否均衡' },
        { en: 'Is my portfolio balanced?', zh: '我的投资组合均衡吗？', zhHant: '我的投資組合均衡嗎？' },
      ],
      [
        { en: 'My biggest risk', zh: '最大的风险', zhHant: '最大的風險' },
        {
          en: 'What is the biggest risk I hold?',
          zh: '我持仓中最大的风险是什么？',
          zhHant: '我持倉中最大的風險是什麼？',
        },
      ],
      [
        { en: 'If the market fell 10%', zh: '如果大盘下跌 10%', zhHant: '如果大盤下跌 10%' },
        {
          en: 'What would a 10% fall of the market do to my portfolio?',
          zh: '如果大盘下跌 10%，我的组合会怎样？',
          zhHant: '如果大盤下跌 10%，我的組合會怎樣？',
        },
      ],
    ],
  },
  {
    id: 'earnings',
    title: { en: 'Earnings decoder', zh: '财报解读', zhHant: '財報解讀' },
    icon: { color: '#6D5CFF', path: 'M5 20v-7M12 20V4M19 20V9' },
    options: [
      [
        { en: 'Who reports this week', zh: '本周财报日历', zhHant: '本週財報日曆' },
        { en: 'Who reports earnings this week?', zh: '本周有哪些公司发布财报？', zhHant: '本週有哪些公司發布財報？' },
      ],
      [
        { en: "Nvidia's last quarter in five points", zh: '五点看懂英伟达财报', zhHant: '五點看懂英偉達財報' },
        {
          en: "Sum up Nvidia's last earnings report in five points",
          zh: '用五个要点总结英伟达最新财报',
          zhHant: '用五個要點總結英偉達最新財報',
        },
      ],
      [
        { en: 'How to read a report', zh: '如何阅读财报', zhHant: '如何閱讀財報' },
        { en: 'How do I read an earnings report?', zh: '如何阅读财报？', zhHant: '如何閱讀財報？' },
      ],
    ],
  },
  {
    id: 'dca',
    title: { en: 'Regular investing', zh: '定投计划', zhHant: '定期定額計劃' },
    icon: { color: '#0E9BB5', path: 'M4 11a8 8 0 0 1 14-4l2 2M20 4v5h-5M20 13a8 8 0 0 1-14 4l-2-2M4 20v-5h5' },
    options: [
      [
        { en: 'A plan for $500 a month', zh: '每月 500 美元怎么投', zhHant: '每月 500 美元怎麼投' },
        {
          en: 'Build a plan for investing $500 a month',
          zh: '帮我制定每月 500 美元的定投计划',
          zhHant: '幫我制定每月 500 美元的定期定額計劃',
        },
      ],
      [
        { en: 'Compare two index funds', zh: '对比两只指数基金', zhHant: '對比兩檔指數基金' },
        { en: 'Compare two S&P 500 funds', zh: '对比两只标普500基金', zhHant: '對比兩檔標普500基金' },
      ],
      [
        { en: 'All at once, or step by step?', zh: '一次买入还是分批', zhHant: '一次買入還是分批' },
        {
          en: 'Should I invest a lump sum at once or spread it over a year?',
          zh: '一笔钱应该一次买入，还是分一年投入？',
          zhHant: '一筆錢應該一次買入，還是分一年投入？',
        },
      ],
    ],
  },
  {
    id: 'options',
    title: { en: 'Options strategy', zh: '期权策略', zhHant: '期權策略' },
    icon: { color: '#D98A0B', path: 'M3 17h7l10-11M15 6h5v5' },
    options: [
      [
        { en: 'Calls and puts in plain words', zh: '看懂看涨与看跌', zhHant: '看懂看漲與看跌' },
        { en: 'What are calls and puts?', zh: '什么是看涨和看跌期权？', zhHant: '什麼是看漲和看跌期權？' },
      ],
      [
        { en: 'Income from shares I own', zh: '用持仓赚取权利金', zhHant: '用持倉賺取權利金' },
        {
          en: 'How would a covered call on my Apple shares work?',
          zh: '如何用我的苹果持仓做备兑开仓？',
          zhHant: '如何用我的蘋果持倉做備兌開倉？',
        },
      ],
      [
        { en: 'Protection before earnings', zh: '财报前的保护', zhHant: '財報前的保護' },
        {
          en: 'How can I protect a position before its earnings?',
          zh: '财报发布前如何保护持仓？',
          zhHant: '財報發布前如何保護持倉？',
        },
      ],
    ],
  },
];
