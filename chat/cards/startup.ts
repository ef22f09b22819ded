import { VeltaCardApi } from '@/service/api/VeltaCardApi';
import { getAppEnv } from '@/service/appEnv';
import { createApiRequest } from '@/service/request';

import { initCardApi } from './cardApi';

const cardClient = new VeltaCardApi(getAppEnv(), createApiRequest());

let isInitialized = false;

/** Gives the answer cards their data services, once. */
export function ensureCardApisInitialized() {
  if (isInitialized) return;
  isInitialized = true;
  initCardApi(cardClient);
}
