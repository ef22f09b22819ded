import { auth } from './en/auth';
import { common } from './en/common';
import { conversation } from './en/conversation';
import { error } from './en/error';
import { feed } from './en/feed';
import { order } from './en/order';
import { otaDebug } from './en/otaDebug';
import { profile } from './en/profile';
import { veltaAuth } from './en/veltaAuth';
import { voskStar } from './en/voskStar';

/** The reference: it holds every text, and serves wherever another language lacks one. */
export const en = {
  ...conversation,
  auth,
  common,
  error,
  feed,
  order,
  profile: { ...profile, ...otaDebug },
  'velta-auth': veltaAuth,
  voskStar,
};
