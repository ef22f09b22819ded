/*
 * Holds the conversations with which the service starts, and the long texts that some answers
 * share. Each entry is a short form: chatData turns its hours into times, its messages into blocks
 * and its title into the overview. Questions and answers must alternate, because only the place of
 * a message tells who wrote it. Four long answers are also joined into LONG_READ, which the slow
 * answer streams, so an edit to one of them changes both a chat and that stream.
 */
import type { Block } from './chatData';
import { source } from './sourcePages';

/** A chat of the start data, written down shortly. */
export interface StartChat {
  /**
   * Left out, the chat draws its id from the counter, before its blocks draw theirs. A given id
   * stays the same however many entries stand before it.
   */
  chatId?: string;
  /**
   * Becomes the overview of the chat. As it is already set, a further question in this chat does
   * not replace it.
   */
  title: string;
  /** Question, answer, question, answer … */
  messages: string[];
  /** Its place in the list, unless given: no two chats may have the same time. */
  hoursAgo?: number;
  /**
   * A pinned chat takes its own age as the time of pinning. It is listed above all that are not
   * pinned, so one that is 12 days old can stand before today's.
   */
  pinned?: boolean;
  /**
   * Counts as 'normal' when left out. Entries with 'pro' are the ones that remain when the history
   * is asked for that mode.
   */
  veltaMode?: 'normal' | 'pro';
  /** Further fields of its answers. */
  answer?: Partial<Block>;
}

/**
 * In hours, not in milliseconds, because it is multiplied into hoursAgo. 1.2 * DAY is thus 28.8
 * hours, and chatData makes milliseconds of it.
 */
const DAY = 24;

/**
 * Brings a heading, a table with columns aligned to the right, a numbered list and a quotation
 * into one answer. The shares add up, 54 + 22 + 12 + 12 = 100, and the text leans on them:
 * technology is "more than half" and the goal of 40% lies below its 54%. Change the table and
 * these sentences together. It is also the opening of LONG_READ.
 */
const portfolioReview = `## Your mix at a glance

You hold **five positions**, and technology makes up more than half of them.

| Part | Share | Typical range |
|---|---:|---:|
| Technology | 54% | 25–35% |
| Broad funds | 22% | 30–60% |
| Bonds | 12% | 20–40% |
| Cash | 12% | 5–10% |

**What stands out**

1. One sector decides most of your ups and downs.
2. Your cash earns little; a money market fund would pay interest.
3. The two broad funds overlap by about 70%.

> A simple next step: send new savings to the broad fund until technology is below 40%.`;

/**
 * A table whose first header cell is empty, for an app that has to cope with that. The last
 * sentence follows from the fees: 0.09% less 0.03% is 0.06%, and 0.06% of $10,000 is $6. A new fee
 * in the table needs a new sum there. In LONG_READ this text comes third.
 */
const etfComparison = `Both funds follow the **same 500 companies**, so their returns are nearly equal.

| | Fund A | Fund B |
|---|---|---|
| Yearly fee | 0.03% | 0.09% |
| Dividends | every quarter | every quarter |
| Trading volume | high | very high |

- For **long-term saving**, take the lower fee.
- For **frequent trading** or options, take the higher volume.

On $10,000 the difference in fees is about **$6 a year**.`;

/**
 * Uses smaller headings than the portfolio review, each directly followed by a list, and both
 * slanted and bold words. The search sees none of these marks: the first heading and its first
 * point read "Who tends to gain - Home builders and small companies". It is the second text of
 * LONG_READ.
 */
const rateCut = `A rate cut makes borrowing cheaper, and markets often move *before* it happens.

### Who tends to gain
- **Home builders and small companies**, which borrow a lot
- **Long bonds**, whose prices rise when rates fall
- **Growth stocks**, whose profits lie far in the future

### Who tends to lose
- **Banks**, when the gap between loan and deposit rates shrinks
- **Savers**, whose interest falls

What counts is the surprise: a cut that everybody expects is already in the prices.`;

/**
 * The only long text with a block of code. Its backticks are escaped because an open one would end
 * the template string. The formula gives a share, not a percentage: 110 reported against 100
 * expected is 10 / 100 = 0.1. LONG_READ ends with this text, so the block of code arrives near the
 * end of the slow answer.
 */
const earningsPrep = `Four numbers matter most in the next report:

1. **Revenue growth**: the market expects about 12%.
2. **Gross margin**: stable is good, rising is better.
3. **Guidance** for the next quarter, which often moves the price more than the past one.
4. **Free cash flow**, because it pays for dividends and buybacks.

\`\`\`
surprise = (reported - expected) / expected
\`\`\`

Options currently price in a move of about **±6%** on the day after.`;

/** Long enough to scroll through while it arrives. */
export const LONG_READ = [portfolioReview, rateCut, etfComparison, earningsPrep].join('\n\n');

/**
 * An answer in the older shape: its reasoning and its tools stand in two fields of their own, and
 * it has no parts. The app takes a small thinkMs for seconds, so 9 means nine seconds here, not
 * nine milliseconds. The address of the source holds a placeholder until the chat is sent, when
 * the caller's host is put in. These fields are spread over each answer of the chat that uses
 * them.
 */
const legacyAnswer: Partial<Block> = {
  thinkMs: 9,
  reasoningContent: 'The question is about currency risk. I compare hedged and unhedged funds over ten years.',
  toolContent: {
    version: 1,
    items: [
      {
        toolCallId: 't1',
        toolName: 'web_search',
        title: 'Currency-hedged funds',
        status: 'done',
        detail: {
          sources: [source('hedging')],
        },
      },
    ],
  },
};

/**
 * An answer in the newer shape, with its thinking and its tool as parts in the order in which they
 * happened. Here thinkMs is large enough to be read as milliseconds, so it means 14 seconds. The
 * two times of the tool are no real clock times; only their distance tells something, 6000 - 1 =
 * 5999 ms, or about six seconds. Its detail is a summary, where the web search has sources. The
 * tool name must be one that the tool presentation knows, or the app gets no titles for it.
 */
const proAnswer: Partial<Block> = {
  thinkMs: 14_000,
  parts: [
    { type: 'thinking', text: 'I read the last three reports and compare margins, debt and cash flow.' },
    {
      type: 'tool',
      toolCallId: 't1',
      toolName: 'market_data',
      title: 'Company reports',
      status: 'done',
      startTime: 1,
      endTime: 6000,
      detail: { summary: '3 reports, 42 figures' },
    },
  ],
};

/** One question, a short answer, and a second question where a conversation went on. */
const short = (hoursAgo: number, title: string, ...messages: string[]): StartChat => ({ title, hoursAgo, messages });

/**
 * The order here does not decide the order on the screen, since the history sorts pinned chats
 * first and then by time. The ages must differ, because the history continues after the time of
 * the last chat sent. There are 35 entries, more than the 30 of an ordinary page: untouched, the
 * first page holds the pinned chat and 29 others down to the one on retirement, and five are left
 * for the second. The first entry is pinned and therefore leads the list in spite of its 12 days.
 */
export const START_CHATS: StartChat[] = [
  {
    title: 'My portfolio, reviewed',
    hoursAgo: 12 * DAY,
    pinned: true,
    messages: ['Is my portfolio balanced?', portfolioReview],
  },
  short(
    // Today's also right after midnight.
    0,
    'Market today',
    'How is the market today?',
    'Stocks opened **slightly higher**. Chip makers lead, energy lags.\n\n- S&P 500: +0.4%\n- Nasdaq: +0.7%\n- Oil: −1.1%',
    'Why does energy lag?',
    'Oil fell after inventories grew for the third week. Energy shares usually follow the oil price.',
  ),
  short(2, 'Two index funds compared', 'Which S&P 500 fund should I pick?', etfComparison),
  short(5, 'Before the earnings report', 'What should I watch in the next earnings report?', earningsPrep),
  short(1.2 * DAY, 'Rate cut: winners and losers', 'Which stocks gain from a rate cut?', rateCut),
  {
    title: 'Deep dive: cloud companies',
    hoursAgo: 2 * DAY,
    veltaMode: 'pro',
    answer: proAnswer,
    messages: [
      'Compare the three largest cloud companies',
      'All three grow, but **margins differ**.\n\n| Company | Growth | Operating margin |\n|---|---:|---:|\n| First | 17% | 36% |\n| Second | 29% | 43% |\n| Third | 32% | 17% |\n\nThe third grows fastest and has the most room to improve its margin.',
    ],
  },
  {
    title: 'Currency risk of foreign funds',
    hoursAgo: 3 * DAY,
    answer: legacyAnswer,
    messages: [
      'Should I hedge the currency risk of my foreign funds?',
      'For **stocks** held ten years or longer, hedging rarely pays: its cost eats most of the benefit.\n\nFor **bonds** it usually does, because currency swings are larger than the interest.',
    ],
  },
  short(
    4 * DAY,
    'Gold this week',
    'Why is gold rising?',
    'Three reasons come together:\n\n1. Central banks keep buying.\n2. Real interest rates fall.\n3. The dollar is weaker against most currencies.',
  ),
  short(
    6 * DAY,
    'Dividend dates',
    'When do I have to own a stock to get its dividend?',
    'You must own it **before the ex-dividend date**. Buying on that date or later means that the seller keeps the dividend.',
  ),
  short(
    8 * DAY,
    'What is a stop-limit order?',
    'Explain stop-limit orders',
    'It has two prices. When the stock market trades at the **stop** price, an order goes out that sells at the **limit** or better.\n\nThe risk: in a fast fall nobody buys at your limit, and you keep the shares.',
  ),
  short(
    10 * DAY,
    'Chip demand',
    'Will chip demand last?',
    'Orders for data centres are booked well into next year. Phones and cars recover more slowly, so the market is split in two.',
  ),
  short(
    13 * DAY,
    'Emergency savings',
    'How much cash should I keep?',
    'A common rule is **three to six months of spending**. With an irregular income, nine months let you sleep better.',
  ),
  short(
    16 * DAY,
    'Electric cars',
    'Which electric car makers earn money?',
    'Few do so steadily. Price cuts took about four points of margin in a year, and the market now pays for profit, not for growth alone.',
  ),
  short(
    19 * DAY,
    'Tax-loss harvesting',
    'How does tax-loss harvesting work?',
    'You sell a position at a loss and set the loss against gains.\n\n- Wait **30 days** before you buy the same stock again.\n- A similar fund keeps you in the market meanwhile.',
  ),
  short(
    23 * DAY,
    'Japan after the rate rise',
    'Is Japan still cheap?',
    'By price to earnings, yes: about 15 against 22 in the US market. A stronger yen helps foreign owners and hurts exporters.',
  ),
  short(
    27 * DAY,
    'Bond ladder',
    'How do I build a bond ladder?',
    'Split the sum over several years, such as 1 to 5. Each year one bond is repaid, and you buy a new five-year one.',
  ),
  short(
    32 * DAY,
    'Small companies',
    'Are small caps a bargain?',
    'They trade at their largest discount in years. Many depend on short loans, so falling rates would help them more than the rest of the market.',
  ),
  short(
    37 * DAY,
    'Covered calls',
    'Can I earn income with covered calls?',
    'Yes: you sell somebody the right to buy your shares at a higher price. You keep the premium, and you give up gains above that price.',
  ),
  short(
    42 * DAY,
    'Inflation report',
    'What did the inflation report say?',
    'Prices rose **0.2%** in a month, as expected. Rents cool slowly; that is what the market watches most.',
  ),
  short(
    48 * DAY,
    'Saving for a house',
    'Where should I keep money for a house in three years?',
    'Somewhere without swings: savings account, money market fund, or a government bond that ends when you need the money.',
  ),
  short(
    53 * DAY,
    'Oil price and airlines',
    'How does oil affect airlines?',
    'Fuel is about a quarter of their cost. A 10% cheaper barrel lifts the profit of a typical airline by a fifth, if ticket prices hold.',
  ),
  short(
    58 * DAY,
    'Beta explained',
    'What does a beta of 1.3 mean?',
    'When the market moves by 1%, this stock has moved by about 1.3% on average, up and down.',
  ),
  short(
    64 * DAY,
    'Health care stocks',
    'Why are health care stocks weak?',
    'Uncertainty about drug prices weighs on the large makers. Device makers do better, since hospitals operate more again.',
  ),
  short(
    70 * DAY,
    'Monthly savings plan',
    'Is it better to invest monthly or at once?',
    'At once wins in about two of three cases, because the market rises more often than it falls. Monthly feels easier, and that keeps people invested.',
  ),
  short(
    77 * DAY,
    'Reading a balance sheet',
    'How do I read a balance sheet?',
    'Start with three lines:\n\n1. **Cash** against short-term debt\n2. **Total debt** against yearly profit\n3. **Equity**: does it grow over the years?',
  ),
  short(
    84 * DAY,
    'Stock split',
    'What changes for me after a stock split?',
    'You own more shares at a lower price each. The value of your position stays the same.',
  ),
  short(
    91 * DAY,
    'Emerging markets',
    'How much should I put into emerging markets?',
    'World funds hold about a tenth there. More than a fifth makes a portfolio depend on a few currencies.',
  ),
  short(
    98 * DAY,
    'Utilities and data centres',
    'Do utilities profit from data centres?',
    'Those near large sites do: they sign contracts over ten years and more. The market has already priced in a good part of it.',
  ),
  short(
    106 * DAY,
    'Options basics',
    'What is the difference between a call and a put?',
    'A **call** gains when the price rises, a **put** when it falls. The buyer can lose the premium and no more.',
  ),
  short(
    114 * DAY,
    'Retirement in 25 years',
    'How should I invest for retirement?',
    'With 25 years to go, mostly in broad stock funds. Move a little into bonds each year during the last ten.',
  ),
  short(
    121 * DAY,
    'Real estate funds',
    'Are real estate funds safe?',
    'They pay steady rents but react to interest rates like long bonds. In 2022 many lost a quarter of their value.',
  ),
  short(
    129 * DAY,
    'Fees of my fund',
    'Is a yearly fee of 1.2% too much?',
    'For a fund that follows the market, yes. Over 20 years it costs about a fifth of the final value; similar funds take 0.1%.',
  ),
  short(
    137 * DAY,
    'Luxury brands',
    'Why did luxury stocks fall?',
    'Customers in China buy less, and price rises have reached their limit. The market rewards the few brands that still grow.',
  ),
  short(
    146 * DAY,
    'Trading hours',
    'Can I trade after the market closes?',
    'Yes, in extended hours. Fewer people trade then, so prices jump more; use limit orders.',
  ),
  short(
    155 * DAY,
    'First steps',
    'How do I start investing?',
    'In this order:\n\n1. Pay back expensive loans.\n2. Save three months of spending.\n3. Put a fixed sum into a broad fund each month.',
  ),
];

/** The chat of the Pro account. Its follow-up comes by itself, shortly after the sign-in. */
export const PRO_CHAT = {
  chatId: '65f0c1a2b3c4d5e6f7a8b907',
  title: 'Chip makers in depth',
  veltaMode: 'pro',
  hoursAgo: 1,
  messages: [
    'Compare the large chip makers for me, in depth.',
    'I am reading their latest reports. You will get a notice when the comparison is ready.',
  ],
} satisfies StartChat;

/**
 * Kept apart from the messages of PRO_CHAT, so that the chat starts with the promise of a notice
 * and not yet with the comparison. It could not simply be added there as a third message: chatData
 * gives every even index to the user, so the text would appear as a question.
 */
export const PRO_FOLLOW_UP = `Your comparison is ready.

- **Designers** grow fastest, and their prices expect that to last.
- **Foundries** earn steadily, but must keep building plants.
- **Memory makers** are cheapest, and swing most with the cycle.`;
