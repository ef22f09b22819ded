import { renderHook } from '@testing-library/react-native';

import { beginQueryTurn } from '@/analytics/queryTurns';
import { recordReports } from '@/analytics/testClient';
import {
  notifyChatCardClick,
  notifyChatCardImpression,
  notifyPlaceOrderSubmit,
  notifyPlaceOrderSuccess,
} from '@/chat/cards/tracking';
import { notifyQueryResponse } from '@/chat/engine/queryResponse';
import { useChatProSettingsStore } from '@/service/proSettings';

import { useChatCardSensorsBridge, usePlaceOrderSensorsBridge, useQueryResponseSensorsBridge } from './trackerBridges';

function reportEverything(conversation_id: string) {
  notifyChatCardImpression({ card_type: 'symbol', conversation_id });
  beginQueryTurn(conversation_id);
  useChatProSettingsStore.setState({ isProEnabled: true });
  notifyQueryResponse({ conversation_id, status: 'fail', response_length: 0, fail_reason: 'network' });
  notifyChatCardClick({ card_type: 'symbol', conversation_id, action: 'open', target: 'AAPL' });
  notifyPlaceOrderSubmit({ symbols: ['AAPL'], order_count: 1 });
  notifyPlaceOrderSuccess({ symbols: ['AAPL'] });
}

test('cards, answers and orders are reported with the turn and mode of the moment, until the root goes', () => {
  const { events } = recordReports();
  const { unmount } = renderHook(() => {
    usePlaceOrderSensorsBridge();
    useQueryResponseSensorsBridge();
    useChatCardSensorsBridge();
  });
  reportEverything('first');
  unmount();
  reportEverything('second');

  expect(events).toMatchObject([
    ['chat_card_impression', { card_type: 'symbol', is_velta_pro: false }],
    ['query_response', { status: 'fail', fail_reason: 'network', is_velta_pro: true }],
    ['chat_card_click', { action: 'open', target: 'AAPL', turn_index: 1, is_velta_pro: true }],
    ['velta_order_submit', { symbols: ['AAPL'], order_count: 1 }],
    ['velta_order_success', { symbols: ['AAPL'] }],
  ]);
  expect(events[0]?.[1]).not.toHaveProperty('turn_index');
});
