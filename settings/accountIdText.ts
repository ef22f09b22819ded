import type { AccountIdentities } from '@/session/profileStore';
import { formatDisplayPhone } from '@/shell/ui-kit/avatar';

/** What the person signs in with; the e-mail address comes first. */
export const accountIdText = (identities: AccountIdentities | null, none = '--') =>
  identities?.email?.trim() || formatDisplayPhone(identities?.phone?.trim()) || none;
