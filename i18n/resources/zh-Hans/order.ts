/*
 * Simplified Chinese names of the order states, keyed by status code: 4 is an order that was
 * partly filled and then cancelled.
 */
import type { order as english } from '@/i18n/resources/en/order';

export const order: typeof english = {
  status: {
    '0': '已提交',
    '1': '部分成交',
    '2': '全部成交',
    '3': '撤单中',
    '4': '部分成交，已撤单',
    '5': '已撤单',
    '6': '提交失败',
    '7': '异常',
    '8': '已过期',
    '9': '撤单失败',
    '15': '未知',
  },
};
