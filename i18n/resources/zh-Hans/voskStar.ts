/*
 * Simplified Chinese texts for the trades of a VoskStar, with templates that take a phrase for
 * `{{side}}`.
 */
import type { voskStar as english } from '@/i18n/resources/en/voskStar';

/**
 * No space parts the phrase from the name: "买入" and "ABC" in `trade` give "最近买入ABC". The word for
 * "recently" belongs to the template, so the phrases must not repeat it.
 */
export const voskStar: typeof english = {
  momentInvisible: '该 VoskStar 未公开交易动态',
  mysterious: '进行了神秘交易',
  buy: '买入',
  sell: '卖出',
  calbrinBear: 'Calbrin 看跌产品',
  calbrinBull: 'Calbrin 看涨产品',
  secret: {
    option: '{{side}}神秘 {{name}}',
    stock: '{{side}}一只神秘股票',
  },
  trade: '最近{{side}}{{name}}',
  side: {
    buy: {
      open: {
        heavily: '大举买入',
        buy: '买入',
      },
      close: {
        fullClosing: '全部回补',
        closeBuy: '回补',
      },
    },
    sell: {
      open: {
        heavily: '大举做空',
        shortSell: '做空',
      },
      close: {
        fullClosing: '清仓',
        close: '卖出',
      },
    },
  },
  monthYieldRate: '近1个月盈亏',
};
