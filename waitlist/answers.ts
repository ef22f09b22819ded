import type { ConfigurationQuestionAnswer } from '@/service/api/questionAnswers';

import type { VeltaProCopy } from './copy';
import {
  composePhoneAnswer,
  isQvYesValue,
  VELTA_PRO_FIELD,
  VELTA_PRO_SYSTEM_FIELD,
  VELTA_PRO_TRIAL_CARD_ELIGIBLE_YES,
  VELTA_PRO_TRIAL_CARD_STATUS_PENDING,
  VELTA_PRO_WAITLIST_POSITION_PENDING,
  type VeltaProSystemContext,
} from './fields';
import type { VeltaProResolvedQuestions } from './questions';

export interface VeltaProWaitlistForm {
  email: string;
  /** Digits, without "+". */
  dialCode: string;
  phoneLocal: string;
  /** The value of the chosen option; empty while none is chosen. */
  isQV: string;
  masterAccountId: string;
  consent: boolean;
}

/** From the top of the form down. */
export const VELTA_PRO_FORM_FIELD_ORDER = ['email', 'phoneNumber', 'isQV', 'masterAccountId', 'consent'] as const;

export type VeltaProFormField = (typeof VELTA_PRO_FORM_FIELD_ORDER)[number];
type VeltaProErrorCode = 'required' | 'invalidEmail' | 'invalidPhone';
export type VeltaProFormErrors = Partial<Record<VeltaProFormField, VeltaProErrorCode>>;

export function validateVeltaProForm(
  form: VeltaProWaitlistForm,
  { emailValid, phoneValid }: { emailValid: boolean; phoneValid: boolean },
): VeltaProFormErrors {
  const errors: VeltaProFormErrors = {};
  if (!form.email.trim()) errors.email = 'required';
  else if (!emailValid) errors.email = 'invalidEmail';
  if (!form.phoneLocal.trim()) errors.phoneNumber = 'required';
  else if (!phoneValid) errors.phoneNumber = 'invalidPhone';
  if (!form.isQV) errors.isQV = 'required';
  if (isQvYesValue(form.isQV) && !form.masterAccountId.trim()) errors.masterAccountId = 'required';
  if (!form.consent) errors.consent = 'required';
  return errors;
}

export const firstVeltaProErrorField = (errors: VeltaProFormErrors) =>
  VELTA_PRO_FORM_FIELD_ORDER.find((field) => errors[field]) ?? null;

export function getVeltaProErrorText(copy: VeltaProCopy, field: VeltaProFormField, code?: VeltaProErrorCode | null) {
  if (!code) return undefined;
  if (code === 'invalidEmail') return copy.errorEmail;
  if (code === 'invalidPhone') return copy.errorPhone;
  return field === 'consent' ? copy.errorConsent : copy.errorRequired;
}

/** What the service does not ask is not answered. */
const answersTo = (questions: VeltaProResolvedQuestions, byField: Record<string, string>) =>
  Object.entries(byField).flatMap(([field, answer]): ConfigurationQuestionAnswer[] => {
    const question = questions[field];
    return question ? [{ questionId: question.id, answer }] : [];
  });

export const buildVeltaProSystemAnswers = (questions: VeltaProResolvedQuestions, context: VeltaProSystemContext) =>
  answersTo(questions, {
    [VELTA_PRO_SYSTEM_FIELD.platform]: context.platform,
    [VELTA_PRO_SYSTEM_FIELD.appVersion]: context.appVersion,
    [VELTA_PRO_SYSTEM_FIELD.region]: context.region || 'CN',
    [VELTA_PRO_SYSTEM_FIELD.locale]: context.locale || 'en',
    [VELTA_PRO_SYSTEM_FIELD.sourceChannel]: context.sourceChannel,
    [VELTA_PRO_SYSTEM_FIELD.waitlistPosition]: context.waitlistPosition ?? VELTA_PRO_WAITLIST_POSITION_PENDING,
    [VELTA_PRO_SYSTEM_FIELD.trialCardEligible]: VELTA_PRO_TRIAL_CARD_ELIGIBLE_YES,
    [VELTA_PRO_SYSTEM_FIELD.trialCardStatus]: VELTA_PRO_TRIAL_CARD_STATUS_PENDING,
  });

export const buildVeltaProAnswers = (
  questions: VeltaProResolvedQuestions,
  form: VeltaProWaitlistForm,
  context: VeltaProSystemContext,
) => [
  ...answersTo(questions, {
    [VELTA_PRO_FIELD.email]: form.email.trim(),
    [VELTA_PRO_FIELD.phoneNumber]: composePhoneAnswer(form.dialCode, form.phoneLocal),
    [VELTA_PRO_FIELD.isQV]: form.isQV,
    [VELTA_PRO_FIELD.masterAccountId]: isQvYesValue(form.isQV) ? form.masterAccountId.trim() : '',
  }),
  ...buildVeltaProSystemAnswers(questions, context),
];
