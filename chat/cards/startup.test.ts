import { playService } from '@/service/testService';

import { getTickers } from './cardApi';
import { ensureCardApisInitialized } from './startup';

test('the cards reach the service once the start has wired them', async () => {
  playService(({ path }) => ({ code: 200, data: [{ symbol: path.split('/').at(-1) }] }));
  expect(() => getTickers('AAPL')).toThrow('Card API 未初始化，请先调用 initCardApi。');
  ensureCardApisInitialized();
  expect(await getTickers('AAPL')).toEqual([{ symbol: 'AAPL' }]);
});
