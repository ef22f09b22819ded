import type { Say } from '../../language';

/** To every question that means nothing special here, in each language. */
export const ORDINARY_ANSWER: Parameters<Say> = [
  `## The short answer

**Stocks are slightly higher today**, and nothing in the news changes the bigger picture.

- Chip makers lead after strong orders
- Energy lags because oil fell
- Bonds are almost unchanged

| Index | Today | This year |
|---|---:|---:|
| S&P 500 | +0.4% | +9.8% |
| Nasdaq | +0.7% | +13.1% |

Ask me about a company or a fund, and I will look closer.`,

  `## 简短回答

**今天股市小幅上涨**，新闻面没有改变大局。

- 订单强劲，芯片股领涨
- 油价下跌，能源股落后
- 债券几乎持平

| 指数 | 今日 | 今年以来 |
|---|---:|---:|
| 标普500 | +0.4% | +9.8% |
| 纳斯达克 | +0.7% | +13.1% |

告诉我一家公司或一只基金，我会进一步分析。`,

  `## 簡短回答

**今天股市小幅上漲**，新聞面沒有改變大局。

- 訂單強勁，晶片股領漲
- 油價下跌，能源股落後
- 債券幾乎持平

| 指數 | 今日 | 今年以來 |
|---|---:|---:|
| 標普500 | +0.4% | +9.8% |
| 納斯達克 | +0.7% | +13.1% |

告訴我一家公司或一檔基金，我會進一步分析。`,
];
