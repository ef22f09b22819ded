import AsyncStorage from '@react-native-async-storage/async-storage';

export const ORDER_SUCCESS_REPORTED_KEY = 'velta_order_success_reported';

const REMEMBERED_ORDERS = 300;

async function addIfNew(orderId: string) {
  const reported: unknown = JSON.parse((await AsyncStorage.getItem(ORDER_SUCCESS_REPORTED_KEY)) || '[]');
  if (!Array.isArray(reported)) return true;
  if (reported.includes(orderId)) return false;
  const newest = [...reported, orderId].slice(-REMEMBERED_ORDERS);
  await AsyncStorage.setItem(ORDER_SUCCESS_REPORTED_KEY, JSON.stringify(newest));
  return true;
}

let lastMark = Promise.resolve(true);

/** Whether the order's success is still to be reported. In doubt it is: better twice than never. */
export function markOrderReported(orderId: string): Promise<boolean> {
  // One after the other, or the later write would drop the id of the earlier one.
  lastMark = lastMark.then(() => addIfNew(orderId)).catch(() => true);
  return lastMark;
}
