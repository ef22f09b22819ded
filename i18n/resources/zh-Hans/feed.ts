/*
 * Simplified Chinese texts for the feed, with the same nesting and the same placeholder names as
 * in English.
 */
import type { feed as english } from '@/i18n/resources/en/feed';

/**
 * A renamed placeholder would pass the type check, as the texts are plain strings, but would no
 * longer be filled: `hour` 3 gives "3小时前" only while the name matches.
 */
export const feed: typeof english = {
  postTime: {
    lessThan1Minute: '刚刚',
    lessThan60Minute: '{{minute}}分钟前',
    lessThan1Day: '{{hour}}小时前',
    lessThan2Day: '昨天{{date}}',
    lessThan10Day: '{{day}}天前',
  },
  hotTradesEmpty: '暂无数据',
  hotTakeAnalyzeStrategy: '分析交易策略',
  hotTakeAgree: '认同',
  hotTakeDisagree: '不认同',
  hotTakeAskVelta: '问问 Velta',
  dailyBrief: {
    sectionTitle: '您的每日简报',
    dailyBriefEmpty: '暂无 Daily Portfolio Brief',
    todayDate: '今天 · {{date}}',
    yesterdayDate: '昨天 · {{date}}',
    prevLabel: '上一张日报',
    nextLabel: '下一张日报',
  },
  favoritesEmpty: '暂无收藏',
};
