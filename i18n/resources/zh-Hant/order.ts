/*
 * Traditional Chinese names of the order states, keyed by status code: 3 is a cancellation under
 * way, 5 a finished one.
 */
import type { order as english } from '@/i18n/resources/en/order';

export const order: typeof english = {
  status: {
    '0': '已送出',
    '1': '部分成交',
    '2': '全部成交',
    '3': '取消中',
    '4': '部分成交，已取消',
    '5': '已取消',
    '6': '送出失敗',
    '7': '異常',
    '8': '已過期',
    '9': '取消失敗',
    '15': '未知',
  },
};
