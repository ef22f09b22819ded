import { act, fireEvent, screen } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';

import { DailyCardPage } from './DailyCardPage';
import { mapFeedCards } from './feedCards';

const isBusy = () => screen.UNSAFE_queryAllByProps({ 'aria-busy': true }).length > 0;

test('a second press leaves the sign of the chat that is on its way', async () => {
  let start = () => {};
  const ask = jest
    .fn(() => Promise.resolve())
    .mockImplementationOnce(() => new Promise<void>((resolve) => (start = resolve)));
  const [card] = mapFeedCards([{ title: 'Gold', ask_prompt: { Why: 'Why gold?' } }]);
  renderRouter({ index: () => <DailyCardPage card={card!} locale="en" onAskVelta={ask} /> });
  const press = () => act(async () => void fireEvent.press(screen.getByRole('button', { name: 'Why' })));
  await press();
  await press();
  expect([ask.mock.calls.length, isBusy()]).toEqual([2, true]);
  await act(async () => start());
  expect(isBusy()).toBe(false);
});
