import { useEffect, useMemo, useState } from 'react';

import { useQuintaraBindStore } from '@/quintara-link/bindStore';
import { useAuthStore } from '@/session/authStore';
import { useUserProfileStore } from '@/session/profileStore';

import type { VeltaProFormErrors, VeltaProFormField, VeltaProWaitlistForm } from './answers';
import { VELTA_PRO_DEFAULT_DIAL } from './fields';
import { type FormDraft, resolveVeltaProAccountContact, withAccountContact, withLinkedAccount } from './prefill';
import { chooseAgain, type VeltaProOption } from './questions';

const EMPTY_DRAFT: FormDraft = {
  email: '',
  dialCode: VELTA_PRO_DEFAULT_DIAL,
  phoneLocal: '',
  isQV: '',
  masterAccountId: '',
  consent: false,
  emailOffered: false,
  phoneOffered: false,
};

function useAccountContact() {
  const userId = useAuthStore((state) => state.userId);
  const identities = useUserProfileStore((state) => state.accountIdentities);
  const refresh = useUserProfileStore((state) => state.refresh);
  useEffect(() => {
    if (userId && !identities) void refresh(userId);
  }, [userId, identities, refresh]);
  return resolveVeltaProAccountContact(identities);
}

/** The values and errors of the form, filled in from what the app knows of the person. */
export function useWaitlistForm(isQvOptions: readonly VeltaProOption[]) {
  const contact = useAccountContact();
  const linked = useQuintaraBindStore((state) => state.status === 'bound');
  const qvId = useQuintaraBindStore((state) => state.qvId);
  const [draft, setDraft] = useState(EMPTY_DRAFT);
  const [options, setOptions] = useState(isQvOptions);
  const [errors, setErrors] = useState<VeltaProFormErrors>({});

  // The service's options may come after the choice, with other values.
  const chosen = options === isQvOptions ? draft : { ...draft, isQV: chooseAgain(draft.isQV, options, isQvOptions) };
  if (options !== isQvOptions) setOptions(isQvOptions);
  const withContact = withAccountContact(chosen, contact);
  const filled = linked ? withLinkedAccount(withContact, isQvOptions, qvId) : withContact;
  if (filled !== draft) setDraft(filled);

  const actions = useMemo(() => {
    const change = (values: Partial<VeltaProWaitlistForm>) => setDraft((before) => ({ ...before, ...values }));
    return {
      setEmail: (email: string) => change({ email }),
      setDialCode: (dialCode: string) => change({ dialCode }),
      setPhoneLocal: (phoneLocal: string) => change({ phoneLocal }),
      setIsQV: (isQV: string) => change({ isQV }),
      setMasterAccountId: (masterAccountId: string) => change({ masterAccountId }),
      setConsent: (consent: boolean) => change({ consent }),
      setErrors,
      clearError: (field: VeltaProFormField) =>
        setErrors((before) => {
          if (!before[field]) return before;
          const rest = { ...before };
          delete rest[field];
          return rest;
        }),
    };
  }, []);

  const { emailOffered, phoneOffered, ...values } = filled;
  return { values, errors, actions, emailLocked: contact.emailLocked, phoneLocked: contact.phoneLocked };
}
