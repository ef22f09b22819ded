import { buildSetting } from '@/service/buildSettings';
import { getNativeAppVersion, platformHeader } from '@/service/clientHeaders';
import { serverNow } from '@/service/utils/serverNow';

import type { CmsActivity } from './content-client';

/** The `field` of each question that the person answers. */
export const VELTA_PRO_FIELD = {
  email: 'email',
  phoneNumber: 'phoneNumber',
  tradingExperience: 'tradingExperience',
  isQV: 'isQV',
  masterAccountId: 'masterAccountId',
} as const;
export const VELTA_PRO_USER_FIELD = VELTA_PRO_FIELD;

/** The `field` of each question that the app answers by itself. */
export const VELTA_PRO_SYSTEM_FIELD = {
  platform: 'platform',
  appVersion: 'app_version',
  region: 'region',
  locale: 'locale',
  sourceChannel: 'source_channel',
  waitlistPosition: 'waitlist_position',
  trialCardEligible: 'trial_card_eligible',
  trialCardStatus: 'trial_card_status',
} as const;

export const VELTA_PRO_ACTIVITY_CODE = 'velta-pro';
export const VELTA_PRO_DEFAULT_DIAL = '1';
export const VELTA_PRO_SOURCE_CHANNEL = 'app_home_pro_card';
export const VELTA_PRO_WAITLIST_POSITION_PENDING = '0';
export const VELTA_PRO_TRIAL_CARD_ELIGIBLE_YES = 'true';
export const VELTA_PRO_TRIAL_CARD_STATUS_PENDING = 'pending';

const ARTIFACT_ORIGIN = buildSetting('proArtifactOrigin') || 'https://images.velta.invalid';
export const VELTA_PRO_ARTIFACT_CDN_URL = `${ARTIFACT_ORIGIN}/rurivud/hero/velta-pro-artifact.png`;

/** How the card opens; `easing` holds the control points of a Bézier curve. */
export const VELTA_PRO_MOTION = { flipMs: 680, heightMs: 340, easing: [0.16, 1, 0.3, 1] } as const;

const YES_WORDS = ['yes', 'true', '1', 'y', '是', '有'];
const NO_WORDS = ['no', 'false', '0', 'n', '否', '无', '没有', '沒有'];
const DIAL_CODE_LENGTH = 4;

export const isQvYesValue = (text: string) => YES_WORDS.includes(text.trim().toLowerCase());
export const isQvNoValue = (text: string) => NO_WORDS.includes(text.trim().toLowerCase());

/** An end that cannot be read is no end. */
export function isVeltaProActivityAvailable(activity?: Pick<CmsActivity, 'enabled' | 'endAt'> | null): boolean {
  if (!activity?.enabled) return false;
  const endAt = activity.endAt?.trim() ?? '';
  // Left to itself, `Date.parse` finds a date in texts such as "phase 2".
  const end = /^\d{4}-\d{2}/.test(endAt) ? Date.parse(endAt) : Number.NaN;
  return Number.isNaN(end) || end > serverNow();
}

interface PhoneParts {
  dialCode: string;
  localNumber: string;
}

const digitsOf = (text: string) => text.replace(/\D/g, '');

/** The digits without their leading zeros; a text that has none stays as it is. */
export const normalizeDialCode = (text: string) => digitsOf(text).replace(/^0+/, '') || text;

/** An account writes its phone as the dial code, filled up to four digits with zeros, and the local number. */
export function splitAccountPhone(phone?: string | null): PhoneParts | null {
  const digits = digitsOf(phone ?? '');
  if (digits.length <= DIAL_CODE_LENGTH) return null;
  return {
    dialCode: digits.slice(0, DIAL_CODE_LENGTH).replace(/^0+/, '') || VELTA_PRO_DEFAULT_DIAL,
    localNumber: digits.slice(DIAL_CODE_LENGTH),
  };
}

export const getPhoneIdentity = (dialCode: string, localNumber: string) =>
  dialCode.padStart(DIAL_CODE_LENGTH, '0') + localNumber.trim();

export const composePhoneAnswer = (dialCode: string, localNumber: string) => `+${digitsOf(dialCode + localNumber)}`;

export interface VeltaProSystemContext {
  platform: string;
  appVersion: string;
  sourceChannel: string;
  region?: string;
  locale?: string;
  waitlistPosition?: string;
}

export const getVeltaProSystemContext = (overrides?: Partial<VeltaProSystemContext>): VeltaProSystemContext => ({
  platform: platformHeader(),
  appVersion: getNativeAppVersion(),
  sourceChannel: VELTA_PRO_SOURCE_CHANNEL,
  ...overrides,
});
