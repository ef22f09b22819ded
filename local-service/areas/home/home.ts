/*
 * Serves the suggested prompts, the skill cards and the icons those cards point to. Prompts are
 * put into one language by the request's headers, while cards carry all three as maps.
 * START_SKILLS feeds both the cards and the icon routes, so a skill added there gets both.
 */
import { textFor, type Texts } from '../../language';
import { data } from '../../replies';
import type { ServiceParts } from '../../serviceParts';
import { START_SKILLS } from './startSkills';

const PROMPTS: Texts[] = [
  { en: 'How is the market today?', zh: '今天市场怎么样？', zhHant: '今天市場怎麼樣？' },
  { en: 'Which stocks gain from a rate cut?', zh: '降息利好哪些股票？', zhHant: '降息利好哪些股票？' },
  { en: 'Is my portfolio balanced?', zh: '我的投资组合均衡吗？', zhHant: '我的投資組合均衡嗎？' },
  { en: 'What should I watch this week?', zh: '本周应该关注什么？', zhHant: '本週應該關注什麼？' },
];

const maps = ({ en, zh, zhHant }: Texts) => ({ en, 'zh-cn': zh, 'zh-tw': zhHant });

/** What the composer and the cards on home suggest. */
export function home({ routes }: ServiceParts) {
  routes.signed('GET /velta-config/api/input-prompts', ({ headers }) => {
    const items = PROMPTS.map((texts, index) => {
      const text = textFor(headers, texts);
      return { promptKey: `prompt-${index + 1}`, displayText: text, prompt: text, sortOrder: index + 1 };
    });
    return data({ items });
  });

  // Ids build on the skill's own id, so reordering the skills changes sortOrder but not cardId.
  // The number after the dash still follows the option's place.
  routes.signed('GET /bot/api/skill-cards', () =>
    data(
      START_SKILLS.map(({ id, title, options }, index) => ({
        cardId: id,
        title: maps(title),
        icon: { type: 'image', value: `/skill-icons/${id}.svg` },
        sortOrder: index + 1,
        options: options.map(([name, prompt], at) => ({
          optionId: `${id}-${at + 1}`,
          title: maps(name),
          prompt: maps(prompt),
          sortOrder: at + 1,
        })),
      })),
    ),
  );

  // The path here must stay the same as the icon value in the cards above, or the cards lose their
  // pictures.
  for (const { id, icon } of START_SKILLS) {
    routes.open(`GET /skill-icons/${id}.svg`, () => ({
      headers: { 'content-type': 'image/svg+xml' },
      body: `<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" viewBox="0 0 24 24">
<path d="${icon.path}" fill="none" stroke="${icon.color}" stroke-width="2.3" stroke-linecap="round" stroke-linejoin="round"/>
</svg>`,
    }));
  }
}
