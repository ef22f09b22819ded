import { getAppEnv } from '@/service/appEnv';

import { ActivityCmsApi } from './content-client';

let activityApi: ActivityCmsApi | undefined;

/** Throws, at every call, in a build without the service's token. */
export const getActivityCmsApi = () => (activityApi ??= new ActivityCmsApi(getAppEnv()));

export const getActivityByCode = async (code: string) => getActivityCmsApi().getByCode(code);
export const registerActivity = async (code: string, userId: string) => getActivityCmsApi().register(code, userId);
export const getActivityQueue = async (code: string, userId: string) => getActivityCmsApi().getQueue(code, userId);
