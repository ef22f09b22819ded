/*
 * Simplified Chinese labels for the two general buttons, typed by their English counterparts.
 */
import type { common as english } from '@/i18n/resources/en/common';

export const common: typeof english = {
  cancel: '取消',
  confirm: '确认',
};
