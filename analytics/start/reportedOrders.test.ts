import AsyncStorage from '@react-native-async-storage/async-storage';

import { markOrderReported, ORDER_SUCCESS_REPORTED_KEY } from './reportedOrders';

test('orders that are filled together are all remembered, in place of the oldest', async () => {
  const earlier = Array.from({ length: 299 }, (_, index) => `old-${index}`);
  await AsyncStorage.setItem(ORDER_SUCCESS_REPORTED_KEY, JSON.stringify(earlier));
  expect(await Promise.all(['a', 'b', 'a', 'old-1'].map(markOrderReported))).toEqual([true, true, false, false]);
  expect(await AsyncStorage.getItem(ORDER_SUCCESS_REPORTED_KEY)).toBe(JSON.stringify([...earlier.slice(1), 'a', 'b']));
});

test.each(['{broken', '"a"', '{}'])('the stored value %s hides no success', async (stored) => {
  await AsyncStorage.setItem(ORDER_SUCCESS_REPORTED_KEY, stored);
  expect(await markOrderReported('a')).toBe(true);
});
