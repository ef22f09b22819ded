export { HistorySearchScreen as default } from '@/history/search/HistorySearchScreen';
