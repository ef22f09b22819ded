import { HistorySearchScreen } from '@/history/search/HistorySearchScreen';

export default function HistorySearchRoute() {
  return <HistorySearchScreen />;
}
