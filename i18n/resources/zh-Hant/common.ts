/*
 * Traditional Chinese general labels; `confirm` is left out, so a lookup of it falls back to the
 * English "Confirm".
 */
import type { common as english } from '@/i18n/resources/en/common';

export const common: Omit<typeof english, 'confirm'> = {
  cancel: '取消',
};
