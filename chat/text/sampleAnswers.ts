/** Answers as the assistant writes them, for tests and the benchmark. */
export const SAMPLE_ANSWERS = {
  analysis: `## Apple at a glance

**Apple (AAPL)** closed at $189.50, up from $186.20 a day earlier. The move came after *stronger* services revenue and a ~~weak~~ stable outlook; see [the report](https://example.com/q4-report?a=1&b=2) for details.

Key points:
- Revenue grew **6%** to $94.9 billion
- Services hit a record, with \`gross_margin\` near 74%
- Buybacks continue:
  1. $25 billion this quarter
  2. More to come in *2026*

> Analysts stay divided.
> The median target is $210.

Source: https://example.com/filings

### What to watch

1. Margins in China
2. The \`iPhone\` cycle
3. Rates

---

Do you want me to compare it with **Microsoft**?
`,
  table: `Here is how the three compare:

| Symbol | Price | Change | Note |
|:-------|------:|:------:|------|
| AAPL | $189.50 | +1.8% | **Buy** zone |
| MSFT | $415.10 | -0.4% | \`a|b\` hedge |
| NVDA | $121.00 | +3.2% |
| TSLA | $242.84 | -1.1% | [news](https://example.com/tsla) | extra |

The range [0, 1) holds for all weights.
`,
  code: `You can compute it yourself:

\`\`\`python
class Basket:
    def __init__(self):
        self.__x = [1, 2]
        self.note = "**not bold** $5"
\`\`\`

The range [0, 1) holds.

~~~
a * b | c
~~~

Done.
`,
  chinese: `### 结论

**英伟达**今日上涨 3.2%，成交额约 $280 亿。主要原因有三：

1. **数据中心**需求强劲
2. 机构上调目标价至 $150
3. 市场情绪回暖

- [ ] 关注财报
- [x] 设置止损价 _115 美元_

更多信息请看 [公告](https://example.com/2025) 。
`,
} as const;
