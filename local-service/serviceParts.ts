import type { RecordedCall } from './requestLog';
import { createRouter, type Router } from './router';
import { createRuleQueue, type RuleQueue } from './rules';
import { createServiceState, type ServiceState } from './serviceState';

/** What an area works with when it registers its endpoints. Each running service has parts of its own. */
export interface ServiceParts {
  routes: Router;
  state: ServiceState;
  rules: RuleQueue;
  /** Everything received since the reset. */
  calls: RecordedCall[];
}

export const createServiceParts = (): ServiceParts => ({
  routes: createRouter(),
  state: createServiceState(),
  rules: createRuleQueue(),
  calls: [],
});

export const complain = (text: string) => console.warn(`[local service] ${text}`);
