import { flushPending, openBindPanel, openQuintaraBind, useBrokerUiStore } from './brokerUiStore';

test('a second surface waits until the sheet with all brokers has closed', () => {
  const { getState } = useBrokerUiStore;
  const chat = { entry: 'chat', chatKey: 'draft-1' } as const;
  openBindPanel(chat);
  flushPending();
  expect(getState().panel).toEqual({ open: true, ctx: chat });

  openQuintaraBind(chat);
  expect([getState().panel, getState().qvBind.open]).toEqual([{ open: false, ctx: chat }, false]);
  flushPending();
  flushPending();
  expect(getState()).toMatchObject({ qvBind: { open: true, ctx: chat }, panel: { open: false }, pending: null });
});
