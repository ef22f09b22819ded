import type { RegisterHomeRefresh } from '@/home/autoRefresh';

export interface HomeHotTradesStackProps {
  onAskVelta: (prompt: string) => Promise<boolean>;
  onRegisterRefresh?: RegisterHomeRefresh;
}

/** The deck of hot trades on home. */
export function HomeHotTradesStack(_props: HomeHotTradesStackProps) {
  return null;
}
