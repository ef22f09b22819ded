import AsyncStorage from '@react-native-async-storage/async-storage';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { router, Slot } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';

import { trackCtaFromCurrentPage, useTrackCta } from '@/analytics/currentPage';
import { trackQueryResponse } from '@/analytics/trackers';
import { playAppState } from '@/platform/testAppState';
import { useAuthStore } from '@/session/authStore';

import { ACTIVATION_STORE_KEY, useAnalyticsStartUp } from './startUp';

interface SentEvent {
  event: string;
  distinct_id: string;
  properties: Record<string, unknown>;
}

const sent: SentEvent[] = [];

function Root() {
  useAnalyticsStartUp();
  const trackCta = useTrackCta();
  return (
    <>
      <Text onPress={() => trackCta({ btn_name: 'btn_back_home' })}>Back home</Text>
      <Slot />
    </>
  );
}
const Screen = () => null;

test('the app reports pages, buttons and the first answer, and leaves nothing behind when it is left', async () => {
  const changeAppState = playAppState();
  globalThis.fetch = jest.fn(async (_url, init) => {
    sent.push(...(JSON.parse(String(init?.body)) as { events: SentEvent[] }).events);
    return { ok: true, status: 200 } as Response;
  });

  renderRouter(
    {
      _layout: Root,
      index: Screen,
      '(tabs)/home': Screen,
      '(tabs)/chat/index': Screen,
      '(tabs)/chat/[chatId]': Screen,
      onboarding: Screen,
    },
    { initialUrl: '/home' },
  );
  act(() => router.navigate('/onboarding'));
  trackCtaFromCurrentPage({ btn_name: 'btn_voice' });
  act(() => router.navigate('/home'));
  trackCtaFromCurrentPage({ btn_name: 'btn_voice' });
  act(() => router.navigate('/chat'));
  fireEvent.press(screen.getByText('Back home'));
  act(() => router.navigate('/chat/65f0'));
  fireEvent.press(screen.getByText('Back home'));

  useAuthStore.setState({ token: 'token-42', userId: '42' });
  trackQueryResponse({ conversation_id: 'c', status: 'success', response_length: 1, is_velta_pro: false });
  await waitFor(async () => expect(await AsyncStorage.getItem(ACTIVATION_STORE_KEY)).not.toBeNull());

  await waitFor(() => expect(sent.map(({ event }) => event)).toContain('app_first_open'));
  const ofUse = sent.filter(({ event }) => event && !event.startsWith('app_'));
  expect(ofUse.map(({ event, properties }) => [event, properties.page_id, properties.entry_point])).toEqual([
    ['page_view', 'app_home', undefined],
    ['cta_click', 'app_home', undefined],
    ['page_view', 'app_chat_new', 'app_home'],
    ['cta_click', 'app_chat_new', undefined],
    ['page_view', 'app_chat_detail', 'app_chat_new'],
    ['query_response', undefined, undefined],
    ['activation_complete', undefined, undefined],
  ]);

  trackCtaFromCurrentPage({ btn_name: 'btn_send' });
  changeAppState('background');
  await waitFor(() => expect(sent.at(-1)?.event).toBe('cta_click'));
  const { distinct_id, properties } = sent.at(-1)!;
  expect(properties).toMatchObject({ platform: 'android', environment: 'prod', af_sub3: distinct_id });
});
