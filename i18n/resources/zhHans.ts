/*
 * Gathers the Simplified Chinese texts into one resource object with a namespace for each
 * top-level key.
 */
import { auth } from './zh-Hans/auth';
import { common } from './zh-Hans/common';
import { conversation } from './zh-Hans/conversation';
import { error } from './zh-Hans/error';
import { feed } from './zh-Hans/feed';
import { order } from './zh-Hans/order';
import { otaDebug } from './zh-Hans/otaDebug';
import { profile } from './zh-Hans/profile';
import { veltaAuth } from './zh-Hans/veltaAuth';
import { voskStar } from './zh-Hans/voskStar';

/**
 * The `otaDebug` texts join the `profile` namespace and are looked up there; on a shared key they
 * win, as they are spread last.
 */
export const zhHans = {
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
