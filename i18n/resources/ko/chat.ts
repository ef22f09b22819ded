/*
 * Korean texts for the chat, a part of the English `chat` object. `Partial` frees only the top
 * level, so the numbered placeholders must be complete: they replace the English set as a whole.
 */
import type { conversation as english } from '@/i18n/resources/en/conversation';

export const chat: Partial<typeof english.chat> = {
  heroInputPlaceholders: {
    1: '워런 버핏의 기준에 맞는 종목은 무엇일까?',
    2: '엔비디아는 여전히 최고의 AI 반도체주일까?',
    3: '일론 머스크의 다음 행보, 테슬라에 미칠 영향은?',
    4: '연준이 금리를 내리면 어떤 업종이 오를까?',
    5: '애플과 마이크로소프트, 더 안전한 선택은?',
    6: 'AI 전력 수요, 전력주를 계속 끌어올릴까?',
  },
  replyPlaceholder: 'Velta에게 답장…',
};
