import { act } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';

import { veltaSensorsContext } from '@/analytics/funnelContext';
import type { SkillCard } from '@/chat/engine/skillCards';

import { cardLayoutAt } from './marqueeLayout';
import { useSkillPanel } from './useSkillPanel';

const CARD = { cardId: 'dca' } as SkillCard;

test('the panel closes when another screen covers home, and a pick stays known to its chat', () => {
  const useSpied = jest.fn(useSkillPanel);
  const skills = () => useSpied.mock.results.at(-1)?.value as ReturnType<typeof useSkillPanel>;
  function Home() {
    useSpied(async () => {});
    return null;
  }
  renderRouter({ _layout: () => <Stack />, index: Home, favorites: () => null });

  act(() => skills().openPanel(CARD, cardLayoutAt(0, 0), 0));
  expect(skills().panel).not.toBeNull();
  act(() => router.push('/favorites'));
  expect(skills().panel).toBeNull();
  expect(veltaSensorsContext.getActiveSkillCard()).toBeNull();

  act(() => router.back());
  act(() => skills().openPanel(CARD, cardLayoutAt(0, 0), 0));
  act(() => skills().closePanel('option_select'));
  act(() => router.push('/favorites'));
  expect(veltaSensorsContext.getActiveSkillCard()).not.toBeNull();
});
