import type { AppLocale } from '@/i18n/appLocale';
import {
  type OnboardingLanguage,
  onboardingLanguage,
  type OnboardingProgress,
} from '@/session/onboarding/onboardingModel';

type PromptStyle = 'long_term' | 'swing' | 'day_trade';

/** Only these two markets read well inside a prompt. */
const MARKET_NAMES: Record<OnboardingLanguage, { names: Record<string, string>; separator: string }> = {
  en: { names: { us_stocks: 'US stocks', hk_stocks: 'HK stocks' }, separator: ', ' },
  'zh-Hans': { names: { us_stocks: '美股', hk_stocks: '港股' }, separator: '、' },
  'zh-Hant': { names: { us_stocks: '美股', hk_stocks: '港股' }, separator: '、' },
};

/** `markets` is empty when the person chose neither of the two. */
const PROMPTS: Record<OnboardingLanguage, Record<PromptStyle, (markets: string) => string[]>> = {
  en: {
    swing: (markets) => [
      `Analyze swing opportunities from this week's moves and news${markets && ` in ${markets}`}`,
      `Help me pick ${markets && `${markets} `}names that fit a swing trade soon`,
      `Build a ${markets && `${markets} `}trading plan based on my preferences`,
    ],
    day_trade: (markets) => [
      `Scan ${markets && `${markets} `}names with unusual volume over the past 2 days for short-term setups`,
      `Pick ${markets && `${markets} `}names that fit day trades today`,
      `List a ${markets && `${markets} `}watchlist for today based on my preferences`,
    ],
    long_term: (markets) => [
      `Summarize long-term opportunities ${markets && `in ${markets} `}this week`,
      `Screen ${markets || 'stocks'} worth watching for the long term`,
      `Build a ${markets && `${markets} `}portfolio based on my preferences`,
    ],
  },
  'zh-Hans': {
    swing: (markets) => [
      `基于${markets}本周异动及消息分析投资机会`,
      `帮我挑选${markets}近期适合做波段的标的`,
      `按照我的偏好制定一个${markets && `${markets}的`}交易计划`,
    ],
    day_trade: (markets) => [
      `扫描${markets}近2天放量异动的标的，分析短线机会`,
      `挑选${markets}今日适合做短线的标的`,
      `按照我的偏好列出${markets}今日的盯盘清单`,
    ],
    long_term: (markets) => [
      `整理${markets}本周值得长期关注的机会`,
      `筛选${markets}近期值得长期关注的股票`,
      `按照我的偏好创建一个${markets}投资组合`,
    ],
  },
  'zh-Hant': {
    swing: (markets) => [
      `基於${markets}本週異動及消息分析投資機會`,
      `幫我挑選${markets}近期適合做波段的標的`,
      `按照我的偏好制定一個${markets && `${markets}的`}交易計劃`,
    ],
    day_trade: (markets) => [
      `掃描${markets}近2天放量異動的標的，分析短線機會`,
      `挑選${markets}今日適合做短線的標的`,
      `按照我的偏好列出${markets}今日的盯盤清單`,
    ],
    long_term: (markets) => [
      `整理${markets}本週值得長期關注的機會`,
      `篩選${markets}近期值得長期關注的股票`,
      `按照我的偏好創建一個${markets}投資組合`,
    ],
  },
};

/** Three questions that fit the answers, offered on home as the first ones to ask. */
export function firstPrompts({ answers }: OnboardingProgress, locale: AppLocale | string): string[] {
  const language = onboardingLanguage(locale);
  const { names, separator } = MARKET_NAMES[language];
  const markets = answers.asset_focus.flatMap((market) => names[market] ?? []).join(separator);
  const style = answers.style_goal[0];
  return PROMPTS[language][style === 'swing' || style === 'day_trade' ? style : 'long_term'](markets);
}
