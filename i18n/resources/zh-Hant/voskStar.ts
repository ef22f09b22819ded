/*
 * Traditional Chinese texts for the trades of a VoskStar, with templates that take a phrase for
 * `{{side}}`.
 */
import type { voskStar as english } from '@/i18n/resources/en/voskStar';

/**
 * The phrases stand directly before the name: "放空" and "ABC" in `trade` give "最近放空ABC". `open` and
 * `close` tell apart starting and ending a position, so selling short and selling what is held
 * read differently.
 */
export const voskStar: typeof english = {
  momentInvisible: '此 VoskStar 未公開交易動態',
  mysterious: '進行了神秘交易',
  buy: '買入',
  sell: '賣出',
  calbrinBear: 'Calbrin 看跌產品',
  calbrinBull: 'Calbrin 看漲產品',
  secret: {
    option: '{{side}}神秘 {{name}}',
    stock: '{{side}}一檔神秘股票',
  },
  trade: '最近{{side}}{{name}}',
  side: {
    buy: {
      open: {
        heavily: '大舉買入',
        buy: '買入',
      },
      close: {
        fullClosing: '全數回補',
        closeBuy: '回補',
      },
    },
    sell: {
      open: {
        heavily: '大舉放空',
        shortSell: '放空',
      },
      close: {
        fullClosing: '出清',
        close: '賣出',
      },
    },
  },
  monthYieldRate: '近1個月損益',
};
