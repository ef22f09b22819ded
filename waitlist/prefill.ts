import { trimmedText } from '@/service/utils/unknownValues';
import type { AccountIdentities } from '@/session/profileStore';

import type { VeltaProWaitlistForm } from './answers';
import { isQvYesValue, splitAccountPhone } from './fields';
import type { VeltaProOption } from './questions';

/** "Locked" only marks a value that comes from the account; the person may still change it. */
export function resolveVeltaProAccountContact(identities?: AccountIdentities | null) {
  const email = trimmedText(identities?.email);
  const phone = splitAccountPhone(trimmedText(identities?.phone));
  return { email, emailLocked: email !== '', phone, phoneLocked: phone !== null };
}

type VeltaProAccountContact = ReturnType<typeof resolveVeltaProAccountContact>;

export interface FormDraft extends VeltaProWaitlistForm {
  /** The account's value has had its one chance. */
  emailOffered: boolean;
  phoneOffered: boolean;
}

/** Fills in each of the account's contacts once, and never over typed text. Without a change it gives the same draft. */
export function withAccountContact(draft: FormDraft, { email, phone }: VeltaProAccountContact): FormDraft {
  let next = draft;
  if (email && !next.emailOffered) next = { ...next, emailOffered: true, ...(!next.email.trim() && { email }) };
  if (phone && !next.phoneOffered) {
    const number = { dialCode: phone.dialCode, phoneLocal: phone.localNumber };
    next = { ...next, phoneOffered: true, ...(!next.phoneLocal.trim() && number) };
  }
  return next;
}

/** A linked Quintara account answers its two questions whenever they are empty. */
export function withLinkedAccount(draft: FormDraft, options: readonly VeltaProOption[], qvId = ''): FormDraft {
  const yes = options.find(({ value, title }) => isQvYesValue(value) || isQvYesValue(title)) ?? options[0];
  const isQV = draft.isQV || (yes?.value ?? '');
  const masterAccountId = draft.masterAccountId || qvId;
  return isQV === draft.isQV && masterAccountId === draft.masterAccountId ? draft : { ...draft, isQV, masterAccountId };
}
