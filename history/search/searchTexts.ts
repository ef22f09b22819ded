import type { AppLocale } from '@/i18n/appLocale';

const ENGLISH = { search: 'Search chat history', cancel: 'Cancel', noHits: 'No matching conversations' };
const CHINESE = { search: '搜索历史对话', cancel: '取消', noHits: '没有找到相关历史对话' };

/** The search has two languages: the simplified texts serve all of Chinese, the English ones the rest. */
export const historySearchTexts = (locale: AppLocale) => (locale.startsWith('zh') ? CHINESE : ENGLISH);
