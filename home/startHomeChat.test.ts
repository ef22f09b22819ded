import { startHomeChat } from './startHomeChat';

test('the text goes when its chat has started, and one start runs at a time', async () => {
  let text = 'How is gold?';
  let answer: (draftId?: string) => void = () => {};
  const start = {
    startChat: () => new Promise<string | undefined>((resolve) => (answer = resolve)),
    clearInput: () => (text = ''),
  };

  const refused = startHomeChat(text, start);
  expect(await startHomeChat('Another', start)).toBe(false);
  answer();
  expect([await refused, text]).toEqual([false, 'How is gold?']);

  const started = startHomeChat(text, start);
  answer('draft-1');
  expect([await started, text]).toEqual([true, '']);
});
