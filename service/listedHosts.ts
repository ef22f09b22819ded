import type { BuildSettingName } from '@/app.config';

import { buildSetting } from './buildSettings';

/** Whether a build setting that lists domains names this host or one above it. */
export function isListedHost(setting: BuildSettingName, host: string): boolean {
  const name = host.toLowerCase();
  const domains = buildSetting(setting)
    .split(',')
    .map((domain) => domain.trim().toLowerCase())
    .filter(Boolean);
  return domains.some((domain) => name === domain || name.endsWith(`.${domain}`));
}
