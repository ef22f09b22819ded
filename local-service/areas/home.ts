/*
 * Answers two requests of the home screen from fixed tables: the suggested prompts and the skill
 * cards. Prompts are put into one language by the request's headers, while cards carry their texts
 * as maps by language. Ids and sort orders come from places in the tables, so moving an entry
 * changes its id.
 */
import { textFor, type Texts } from '../language';
import { data } from '../replies';
import type { ServiceParts } from '../serviceParts';

const PROMPTS: Texts[] = [
  { en: 'How is the market today?', zh: '今天市场怎么样？' },
  { en: 'Which stocks gain from a rate cut?', zh: '降息利好哪些股票？' },
  { en: 'Is my portfolio balanced?', zh: '我的投资组合均衡吗？' },
  { en: 'What should I watch this week?', zh: '本周应该关注什么？' },
];

/** Icon, title, and the questions behind the card with their short names. */
const SKILLS: [icon: string, title: Texts, options: [title: Texts, prompt: Texts][]][] = [
  [
    'snapshot',
    { en: 'Market snapshot', zh: '市场速览' },
    [
      [
        { en: "Today's movers", zh: '今日异动' },
        { en: 'Which stocks move most today?', zh: '今天哪些股票波动最大？' },
      ],
      [
        { en: 'Sectors', zh: '板块表现' },
        { en: 'How do the sectors compare this week?', zh: '本周各板块表现如何？' },
      ],
    ],
  ],
  [
    'portfolio',
    { en: 'Portfolio check', zh: '组合体检' },
    [
      [
        { en: 'Balance', zh: '均衡度' },
        { en: 'Is my portfolio balanced?', zh: '我的投资组合均衡吗？' },
      ],
      [
        { en: 'Biggest risk', zh: '最大风险' },
        { en: 'What is the biggest risk I hold?', zh: '我持仓中最大的风险是什么？' },
      ],
    ],
  ],
  [
    'earnings',
    { en: 'Earnings', zh: '财报解读' },
    [
      [
        { en: 'This week', zh: '本周财报' },
        { en: 'Who reports earnings this week?', zh: '本周有哪些公司发布财报？' },
      ],
      [
        { en: 'How to read them', zh: '如何解读' },
        { en: 'How do I read an earnings report?', zh: '如何阅读财报？' },
      ],
    ],
  ],
  [
    'compare',
    { en: 'Compare', zh: '对比分析' },
    [
      [
        { en: 'Two funds', zh: '两只基金' },
        { en: 'Compare two S&P 500 funds', zh: '对比两只标普500基金' },
      ],
      [
        { en: 'Two companies', zh: '两家公司' },
        { en: 'Compare Apple and Microsoft', zh: '对比苹果和微软' },
      ],
    ],
  ],
  [
    'learn',
    { en: 'Learn', zh: '投资入门' },
    [
      [
        { en: 'First steps', zh: '第一步' },
        { en: 'How do I start investing?', zh: '如何开始投资？' },
      ],
      [
        { en: 'Options', zh: '期权' },
        { en: 'What are calls and puts?', zh: '什么是看涨和看跌期权？' },
      ],
    ],
  ],
];

/**
 * These tables hold one Chinese text each, so zh-tw gets the same words as zh-cn and a lookup by
 * either key finds an entry.
 */
const maps = ({ en, zh }: Texts) => ({ en, 'zh-cn': zh, 'zh-tw': zh });

/** What the composer and the cards on home suggest. */
export function home({ routes }: ServiceParts) {
  routes.signed('GET /velta-config/api/input-prompts', ({ headers }) => {
    // One text is both the label and the prompt, so what is shown is what gets asked. Places count
    // from 0 and numbers from 1: the first entry is prompt-1 with sortOrder 1.
    const items = PROMPTS.map((texts, index) => {
      const text = textFor(headers, texts);
      return { promptKey: `prompt-${index + 1}`, displayText: text, prompt: text, sortOrder: index + 1 };
    });
    return data({ items });
  });

  // Option ids nest inside card ids: "How to read them", second option of the third card, is s3-2
  // with sortOrder 2. The icon's name becomes a path, here /images/earnings.png.
  routes.signed('GET /bot/api/skill-cards', () =>
    data(
      SKILLS.map(([icon, title, options], index) => ({
        cardId: `s${index + 1}`,
        title: maps(title),
        icon: { type: 'image', value: `/images/${icon}.png` },
        sortOrder: index + 1,
        options: options.map(([name, prompt], at) => ({
          optionId: `s${index + 1}-${at + 1}`,
          title: maps(name),
          prompt: maps(prompt),
          sortOrder: at + 1,
        })),
      })),
    ),
  );
}
