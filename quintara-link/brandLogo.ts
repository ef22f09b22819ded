import { buildSetting } from '@/service/buildSettings';

/** Address of the brokerage's logo; the empty text in a build that has none. */
export const QUINTARA_BRAND_LOGO_URI = buildSetting('quintaraLogoUrl');
