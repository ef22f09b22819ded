import { lazyScreen } from '@/shell/ui-kit/lazyScreen';

export default lazyScreen(async () => (await import('@/history/search/HistorySearchScreen')).HistorySearchScreen);
