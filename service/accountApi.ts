import { AccountApi } from './api/AccountApi';
import { getAppEnv } from './appEnv';
import { createApiRequest } from './request';

let accountApi: AccountApi | undefined;

/** One client for the whole app. None of its failures shows a toast. */
export const getAccountApi = () =>
  (accountApi ??= new AccountApi(getAppEnv(), createApiRequest({ skipErrorToast: true }), true));
