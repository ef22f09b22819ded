import type { RegisterHomeRefresh } from '@/home/autoRefresh';

export interface HomeBrokerBriefProps {
  onAskVelta: (prompt: string) => Promise<boolean>;
  onRegisterRefresh?: RegisterHomeRefresh;
}

/** The brief on the person's holdings. */
export function HomeBrokerBrief(_props: HomeBrokerBriefProps) {
  return null;
}
