import { buildSetting } from '@/service/buildSettings';

/** Without one, every card shows the placeholder. */
export const SKILL_CARD_ICON_CDN_ORIGIN = buildSetting('skillIconOrigin').replace(/\/+$/, '');

/** The value is always taken as a path: the service cannot point the app at another host. */
export function normalizeRemoteSkillCardIconUri(value?: string | null): string | null {
  const trimmed = value?.trim();
  if (!trimmed || !SKILL_CARD_ICON_CDN_ORIGIN) return null;
  const path = trimmed.startsWith('/') ? trimmed : `/${trimmed}`;
  const address = SKILL_CARD_ICON_CDN_ORIGIN + path;
  console.debug('normalizeRemoteSkillCardIconUri', SKILL_CARD_ICON_CDN_ORIGIN, path);
  console.debug(address);
  return address;
}

/** Each further attempt has an address of its own, or the picture cache would answer with the failure. */
export function iconAttemptUri(address: string, attempt: number): string {
  if (attempt === 0) return address;
  return address.replace(/^[^#]*/, (base) => `${base}${base.includes('?') ? '&' : '?'}_qv_icon_retry=${attempt}`);
}
