export { type CmsActivity, type CmsActivityRegistration, createCmsClient } from './activityApi';
export { ActivityCmsApi } from './ActivityCmsApi';
export { CmsApiError } from './cmsRequest';
export { CMS_ACTIVITY_TOKEN, CMS_BASE_URL, getCmsActivityToken, getCmsBaseUrl } from './cmsSettings';
