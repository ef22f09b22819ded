/*
 * Traditional Chinese texts for the feed, typed by the English object, which fixes the keys and
 * their nesting.
 */
import type { feed as english } from '@/i18n/resources/en/feed';

/**
 * The type does not check the names in braces; they must match the values passed in: `minute` 5
 * gives "5分鐘前", while a misspelt name would stay unfilled.
 */
export const feed: typeof english = {
  postTime: {
    lessThan1Minute: '剛剛',
    lessThan60Minute: '{{minute}}分鐘前',
    lessThan1Day: '{{hour}}小時前',
    lessThan2Day: '昨天{{date}}',
    lessThan10Day: '{{day}}天前',
  },
  hotTradesEmpty: '暫無數據',
  hotTakeAnalyzeStrategy: '分析交易策略',
  hotTakeAgree: '認同',
  hotTakeDisagree: '不認同',
  hotTakeAskVelta: '問問 Velta',
  dailyBrief: {
    sectionTitle: '您的每日簡報',
    dailyBriefEmpty: '暫無 Daily Portfolio Brief',
    todayDate: '今天 · {{date}}',
    yesterdayDate: '昨天 · {{date}}',
    prevLabel: '上一張日報',
    nextLabel: '下一張日報',
  },
  favoritesEmpty: '暫無收藏',
};
