import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';

import { trackSkillcardClick, trackSkillcardPanelClose } from '@/analytics/cardTrackers';
import { useTrackCta } from '@/analytics/currentPage';
import { veltaSensorsContext } from '@/analytics/funnelContext';
import { normalizeSkillName, skillNameToCtaBtnName } from '@/analytics/valueMappers';
import type { SkillCard } from '@/chat/engine/skillCards';
import { useLatest } from '@/service/utils/useLatest';

import type { PanelCloseType, PickedOption } from './HomeQuickActionExpandPanel';
import type { QuickActionPress, QuickActionSourceLayout } from './marqueeLayout';

/** The way from a pressed skill card through its option panel to a prompt, with its reports. */
export function useSkillPanel(send: (prompt: string) => Promise<unknown>) {
  const [panel, setPanel] = useState<{ card: SkillCard; sourceLayout: QuickActionSourceLayout } | null>(null);
  const trackCtaRef = useLatest(useTrackCta());

  const openPanel = useCallback<QuickActionPress>(
    (card, sourceLayout, cardPosition) => {
      const skillName = normalizeSkillName(card.cardId);
      trackSkillcardClick({ skill_name: skillName, card_position: cardPosition });
      const btn_name = skillNameToCtaBtnName(skillName);
      if (btn_name) trackCtaRef.current({ btn_name, placement: 'home_skill_marquee', target: 'chat' });
      veltaSensorsContext.setActiveSkillCard({ skillName, cardPosition });
      setPanel({ card, sourceLayout });
    },
    [trackCtaRef],
  );

  function closePanel(closeType: PanelCloseType) {
    setPanel(null);
    // A pick has reported its own close, and the start of the chat still reads the record.
    if (closeType === 'option_select') return;
    const skill = veltaSensorsContext.getActiveSkillCard();
    if (skill) {
      trackSkillcardPanelClose({ skill_name: skill.skillName, option_id: skill.optionId, close_type: 'click_outside' });
    }
    veltaSensorsContext.setActiveSkillCard(null);
  }

  // The panel is a window of its own: it would stay over a screen that a link or a late start opens.
  const closeIfOpenRef = useLatest(() => {
    if (panel) closePanel('click_outside');
  });
  useFocusEffect(useCallback(() => () => closeIfOpenRef.current(), [closeIfOpenRef]));

  function pickPrompt(prompt: string, option?: PickedOption) {
    const skill = veltaSensorsContext.getActiveSkillCard();
    if (option && skill) veltaSensorsContext.setActiveSkillCard({ ...skill, ...option });
    veltaSensorsContext.setChatEntrySource('skillcard');
    void send(prompt);
  }

  return { panel, openPanel, closePanel, pickPrompt };
}
