/*
 * Checks that a failed first page is reported exactly once, whether the list is empty or holds
 * unsent chats, and that the message goes away with the failure.
 */
import { render, screen } from '@testing-library/react-native';

import { DrawerHistorySection, type DrawerHistorySectionProps } from './DrawerHistorySection';

/**
 * A chat the server does not know, so the list can have rows although loading failed.
 */
const unsent = [{ chatId: 'draft-1', title: 'Asked in a tunnel', time: Date.now(), isUnsent: true }];
const section = (state: Partial<DrawerHistorySectionProps>) => (
  <DrawerHistorySection
    history={[]}
    hasMore={false}
    isLoading={false}
    isLoadingMore={false}
    isRefreshing={false}
    panelRef={{ current: null }}
    onSelectHistory={jest.fn()}
    onLoadMore={jest.fn()}
    onRefreshHistory={jest.fn()}
    onOpenActionMenu={jest.fn()}
    onCloseActionMenu={jest.fn()}
    suppressNextPress={jest.fn()}
    consumeSuppressPress={jest.fn()}
    {...state}
  />
);

test('a list that could not be loaded says so, also below the chats that only the device has', async () => {
  const { rerender } = await render(section({ hasFailed: true }));
  // The empty text and the list's end can both show this message, so the count guards against
  // showing it twice.
  expect(screen.getAllByText('Request failed')).toHaveLength(1);
  await rerender(section({ hasFailed: true, history: unsent }));
  expect(screen.getByText('Asked in a tunnel')).toBeTruthy();
  expect(screen.getAllByText('Request failed')).toHaveLength(1);
  await rerender(section({ history: unsent }));
  expect(screen.queryByText('Request failed')).toBeNull();
});
