import type { RegisterHomeRefresh } from '@/home/autoRefresh';
import { HomeDailyCards } from '@/home/daily/HomeDailyCards';

export interface HomeBrokerBriefProps {
  onAskVelta: (prompt: string) => Promise<boolean>;
  onRegisterRefresh?: RegisterHomeRefresh;
}

/** The brief on the person's holdings. */
export function HomeBrokerBrief({ onAskVelta, onRegisterRefresh }: HomeBrokerBriefProps) {
  return <HomeDailyCards onAskVelta={onAskVelta} onRegisterRefresh={onRegisterRefresh} />;
}
