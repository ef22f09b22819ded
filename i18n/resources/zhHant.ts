/*
 * Gathers the Traditional Chinese texts into one resource object, whose top-level keys, with those
 * spread from `conversation`, are the namespaces. Texts it lacks are looked up in English by the
 * translator.
 */
import { auth } from './zh-Hant/auth';
import { common } from './zh-Hant/common';
import { conversation } from './zh-Hant/conversation';
import { error } from './zh-Hant/error';
import { feed } from './zh-Hant/feed';
import { order } from './zh-Hant/order';
import { profile } from './zh-Hant/profile';
import { veltaAuth } from './zh-Hant/veltaAuth';
import { voskStar } from './zh-Hant/voskStar';

export const zhHant = {
  ...conversation,
  auth,
  common,
  error,
  feed,
  order,
  profile,
  'velta-auth': veltaAuth,
  voskStar,
};
