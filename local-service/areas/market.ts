export const OPTION = 'AAPL  280121C00200000|OSUSL';
export const FERRIX_PRODUCT = 'TSLA  280121P00220000|OSUSS';

/** Today's market: home, answers, quotes and orders all read it here. */
export const INSTRUMENTS = new Map(
  Object.entries({
    AAPL: { name: 'Apple', tradePrice: 189.5, changePercent: 1.23 },
    MSFT: { name: 'Microsoft', tradePrice: 412.3, changePercent: 0.46 },
    TSLA: { name: 'Tesla', tradePrice: 242.18, changePercent: -2.15 },
    NVDA: { name: 'NVIDIA', tradePrice: 131.6, changePercent: 3.08 },
    AMD: { name: 'AMD', tradePrice: 158.4, changePercent: 2.18 },
    INTC: { name: 'Intel', tradePrice: 23.9, changePercent: -0.87 },
    XOM: { name: 'Exxon Mobil', tradePrice: 112.7, changePercent: -1.12 },
    OXY: { name: 'Occidental', tradePrice: 47.35, changePercent: -1.84 },
    DAL: { name: 'Delta', tradePrice: 61.2, changePercent: 1.53 },
    TLT: { name: 'Long Treasury ETF', tradePrice: 91.8, changePercent: 1.12 },
    IWM: { name: 'Small-cap ETF', tradePrice: 224.6, changePercent: 2.05 },
    COIN: { name: 'Coinbase', tradePrice: 268.9, changePercent: 11.36 },
    IBIT: { name: 'Bitcoin ETF', tradePrice: 58.15, changePercent: 4.81 },
    UUP: { name: 'Dollar ETF', tradePrice: 27.4, changePercent: -0.64 },
    GLD: { name: 'Gold ETF', tradePrice: 312.5, changePercent: 1.38 },
    '00700.HK': { name: 'Tencent', tradePrice: 'HK$418.2', changePercent: '-0.62' },
    [OPTION]: { name: 'Apple Bull', tradePrice: 14.35, changePercent: 5.9 },
    [FERRIX_PRODUCT]: { name: 'Tesla Ferrix', tradePrice: 9.8, changePercent: 0.4 },
  }),
);
