/*
 * Gathers the Spanish texts into one resource object, in which each top-level key is a namespace
 * that a lookup names, such as `order` in `order:status.2`.
 */
import { auth } from './es/auth';
import { common } from './es/common';
import { conversation } from './es/conversation';
import { error } from './es/error';
import { feed } from './es/feed';
import { order } from './es/order';
import { profile } from './es/profile';
import { veltaAuth } from './es/veltaAuth';
import { voskStar } from './es/voskStar';

/**
 * The spread turns the top-level keys of `conversation` into namespaces of their own, and a key
 * listed below would replace one of the same name.
 */
export const es = {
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
