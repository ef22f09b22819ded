import { renderHook, waitFor } from '@testing-library/react-native';

import { playService } from '@/service/testService';

import { getInputPrompts, useHeroPromptItems } from './heroPrompts';

test('prompts are tidied and keep their order among equals', async () => {
  const items = [
    { displayText: 'Last', prompt: ' In full ', promptKey: ' k ', sortOrder: 2 },
    { displayText: ' Gold ', prompt: ' ' },
    { displayText: 'Oil', sortOrder: '9' },
    { displayText: ' ' },
    null,
  ];
  playService(() => ({ code: 200, data: { items } }));
  expect(await getInputPrompts()).toEqual([
    { promptKey: '', displayText: 'Gold', prompt: 'Gold', sortOrder: 0 },
    { promptKey: '', displayText: 'Oil', prompt: 'Oil', sortOrder: 0 },
    { promptKey: 'k', displayText: 'Last', prompt: 'In full', sortOrder: 2 },
  ]);

  playService(() => ({ code: '200', message: 'not now', data: { items } }));
  await expect(getInputPrompts()).rejects.toThrow('not now');
});

test("the app's own prompts show until the service has given some", async () => {
  playService(() => ({ code: 200, data: { items: [{ displayText: 'Gold' }] } }));
  const { result } = renderHook(useHeroPromptItems);
  expect(result.current.map(({ sortOrder }) => sortOrder)).toEqual([0, 1, 2, 3, 4, 5]);
  await waitFor(() => expect(result.current).toMatchObject([{ prompt: 'Gold' }]));
});
