import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { recordReports } from '@/analytics/testClient';

import { HomeQuickActionExpandPanel } from './HomeQuickActionExpandPanel';
import { cardLayoutAt } from './marqueeLayout';
import { panelGeometry } from './panelGeometry';

const window = { width: 375, height: 800 };

test('the panel grows from its card and stays inside the window', () => {
  const optionTitles = ['x'.repeat(10), 'x'.repeat(150)];
  const below = panelGeometry({ window, source: cardLayoutAt(-100, 100), placement: 'down', optionTitles });
  expect(below.frame).toEqual({ left: 16, width: 343, top: 162, maxHeight: 622 });
  expect(below.startX).toBeCloseTo(0.86 * (24 - 343 / 2));
  expect(below.startY).toBeCloseTo((-0.86 * (76 + 44 + 73)) / 2 - 4);

  const above = panelGeometry({ window, source: cardLayoutAt(0, 126), placement: 'up', optionTitles });
  expect(above.frame).toMatchObject({ bottom: 684, maxHeight: 100 });
  expect(above.startY).toBeCloseTo(0.86 * 50 + 4);
});

test('the first close wins, and the prompt is handed over after the panel has gone', async () => {
  const { events } = recordReports();
  const heard: unknown[] = [];
  const options = ['Gold', 'Oil'].map((title) => ({ optionId: title, title, prompt: `${title}?`, sortOrder: 0 }));
  const card = { cardId: 'dca', title: 'Plans', icon: null, sortOrder: 0, options };
  const layout = cardLayoutAt(0, 100);
  jest.useFakeTimers();
  render(
    <HomeQuickActionExpandPanel
      visible
      card={card}
      sourceLayout={layout}
      onClose={(closeType) => heard.push(closeType)}
      onPickPrompt={(prompt, { optionPosition }) => heard.push(prompt, optionPosition)}
    />,
  );
  await act(() => jest.advanceTimersByTimeAsync(400));
  fireEvent.press(screen.getByText('Oil'));
  fireEvent.press(screen.getByText('Gold'));
  fireEvent.press(screen.getByLabelText('Close'));
  await act(() => jest.advanceTimersByTimeAsync(150));
  expect(heard).toEqual([]);
  await act(() => jest.advanceTimersByTimeAsync(300));
  expect(heard).toEqual(['option_select', 'Oil?', 1]);
  expect(events.map(([, { option_id }]) => option_id)).toEqual(['Oil', 'Oil']);
});
