export const voskStar = {
  momentInvisible: 'VoskStar set activities private',
  mysterious: 'Done secret trades',
  buy: 'Bought',
  sell: 'Sold',
  calbrinBear: 'Calbrin Bear',
  calbrinBull: 'Calbrin Bull',
  secret: {
    option: '{{side}} a secret {{name}}',
    stock: '{{side}} a secret stock',
  },
  trade: '{{side}} {{name}}',
  side: {
    buy: {
      open: {
        heavily: 'Heavily buy',
        buy: 'Buy',
      },
      close: {
        fullClosing: 'Cover all',
        closeBuy: 'Cover',
      },
    },
    sell: {
      open: {
        heavily: 'Heavily short sell',
        shortSell: 'Short sell',
      },
      close: {
        fullClosing: 'Close all',
        close: 'Close',
      },
    },
  },
  monthYieldRate: '1M P/L',
};
