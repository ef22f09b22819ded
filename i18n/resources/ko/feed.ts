/*
 * Korean texts for the feed; the keys left out, such as `postTime` and `dailyBrief`, keep their
 * English texts when `ko` merges the two.
 */
import type { feed as english } from '@/i18n/resources/en/feed';

export const feed: Partial<typeof english> = {
  hotTradesEmpty: '데이터 없음',
  hotTakeAnalyzeStrategy: '매매 전략 분석',
  hotTakeAgree: '동의',
  hotTakeDisagree: '반대',
  hotTakeAskVelta: 'Velta에게 물어보기',
  favoritesEmpty: '저장한 항목이 없습니다',
};
