import type { ChatHistoryItem } from '@/chat/engine/historyRows';
import type { AppLocale } from '@/i18n/appLocale';

import { groupChatHistory, isHistoryItemActionable } from './historyGroups';

const NOW = new Date(2025, 3, 10, 15).getTime();
const row = (title: string, time: number, isPinned = false): ChatHistoryItem => ({
  ...{ chatId: title, title, time, isPinned, pinnedAt: null },
});
const at = (...date: [number, number, number, number?, number?]) => new Date(...date).getTime();

function groups(items: ChatHistoryItem[], locale: AppLocale = 'en') {
  const found = groupChatHistory(items, (key) => key, locale, NOW);
  return Object.fromEntries(found.map(({ groupName, chats }) => [groupName, chats.map(({ title }) => title)]));
}

test.each([
  ['midnight today', at(2025, 3, 10), 'today'],
  ['a minute before', at(2025, 3, 9, 23, 59), 'thirtyDays'],
  ['tomorrow', at(2025, 3, 11), 'thirtyDays'],
  ['just inside 30 days', at(2025, 2, 11) + 1, 'thirtyDays'],
  ['exactly 30 days', at(2025, 2, 11), 'Mar 2025'],
  ['no time at all', NaN, 'today'],
])('a chat of %s has its group', (_case, time, group) => {
  expect(groups([row('chat', time)])).toEqual({ [group]: ['chat'] });
});

test('groups come newest first, with the newest chat on top; pinned chats stay in their order', () => {
  const items = [
    row('december', at(2024, 11, 5)),
    row('pin 1', 1, true),
    row('october', at(2024, 9, 5)),
    row('older', at(2025, 0, 2)),
    row('january', at(2025, 0, 3)),
    row('same', at(2025, 0, 3)),
    row('pin 2', 2, true),
  ];
  expect(Object.entries(groups(items))).toEqual([
    ['__pinned__', ['pin 1', 'pin 2']],
    ['Jan 2025', ['january', 'same', 'older']],
    ['Dec 2024', ['december']],
    ['Oct 2024', ['october']],
  ]);
  expect(Object.keys(groups(items, 'zh-Hant'))).toContain('2024年12月');
});

test('only chats that the service knows have actions', () => {
  const actionable = (chatId: string, isPlaceholder = false) =>
    isHistoryItemActionable({ ...row('chat', 1), chatId, isPlaceholder });
  expect([actionable('c'), actionable(' '), actionable('draft-1'), actionable('c', true)]).toEqual([
    true,
    false,
    false,
    false,
  ]);
});
