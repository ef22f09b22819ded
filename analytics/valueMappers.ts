import { findSkill, SKILL_CTAS, skillKey } from './queryTurns';
import type { AuthMethod, SendChannel } from './trackers';

const SKILL_NAMES = ['hot', 'stock_pick', 'portfolio_diagnosis', 'earnings', 'hk_ipo', 'dca', 'options', 'grid'];

/** The name under which a skill card is reported. */
export function normalizeSkillName(cardId: string): string {
  const key = skillKey(cardId);
  return findSkill(key, SKILL_NAMES) ?? (key || 'unknown');
}

/** The button that stands for a skill, or nothing for a skill without one. */
export const skillNameToCtaBtnName = (skillName: string): string | null =>
  Object.entries(SKILL_CTAS).find(([skill]) => skill === skillName)?.[1] ?? null;

export const oauthProviderToMethod = (provider: string): Extract<AuthMethod, 'google' | 'apple'> =>
  provider === 'APPLE' ? 'apple' : 'google';

const PHONE_CAPTCHA = 1;

export const captchaTypeToSendChannel = (captchaType: number): SendChannel =>
  captchaType === PHONE_CAPTCHA ? 'phone' : 'email';

export const captchaTypeToAuthMethod: (captchaType: number) => Extract<AuthMethod, SendChannel> =
  captchaTypeToSendChannel;

export function mapOtpFailReason(errorText: string): 'expired' | 'too_many_attempts' | 'wrong_code' {
  const text = errorText.toLowerCase();
  if (text.includes('expir')) return 'expired';
  return /many|limit|频繁/.test(text) ? 'too_many_attempts' : 'wrong_code';
}

/** Groups are told apart by the titles that the list shows. */
export function mapHistoryGroupKey(title: string, todayTitle: string, thirtyDaysTitle: string) {
  if (title === todayTitle) return 'today';
  return title === thirtyDaysTitle ? 'within_30d' : 'over_30d';
}

const NICKNAME_FAIL_REASONS = new Map([
  ['length', 'length'],
  ['invalidChars', 'illegal_char'],
  ['consecutiveSpaces', 'consecutive_space'],
  ['invalidEndpoints', 'edge_char'],
]);

export const mapNicknameFailReason = (code: string): string => NICKNAME_FAIL_REASONS.get(code) ?? code;

export function mapAvatarFileFormat(fileName: string): 'png' | 'webp' | 'jpg' {
  const name = fileName.toLowerCase();
  if (name.includes('.png')) return 'png';
  return name.includes('.webp') ? 'webp' : 'jpg';
}
